/*
 * Performs workspace shortcuts pressed anywhere in the window: toggling a panel, starting a thread
 * or jumping to one. The listener is attached once; useEffectEvent lets it use the current project
 * without being attached again.
 */
import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import {
  parseWorkspaceShortcut,
  type WorkspaceShortcut,
} from '#features/assistant/chat/parseWorkspaceShortcut.ts';
import { threadPath, threadsHome } from '#features/assistant/chat/threadRoute.ts';
import { useProfileStore } from '#features/assistant/chat/profileStore.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { currentProjectOf } from '../sidebar/projectNodes.ts';
import { threadsByRecency } from './workItems.ts';

/** Listens to the keys that work on every page of the workspace. */
export function useWorkspaceShortcuts(): void {
  const navigate = useNavigate();
  const projectId = currentProjectOf(useCurrentPath());

  function perform(shortcut: WorkspaceShortcut) {
    const { togglePalette, toggleReview, toggleSidebar } = useShellLayoutStore.getState();
    switch (shortcut.action) {
      case 'palette':
        return togglePalette();
      case 'toggleReview':
        return toggleReview();
      case 'toggleSidebar':
        return toggleSidebar();
      case 'newThread':
        return void navigate(threadsHome(projectId));
      case 'jumpThread': {
        // The threads are sorted when the key is pressed, so index 0 means the first by recency at
        // that moment. An index past the end finds no thread and nothing opens, though the key is
        // still kept from the browser.
        const thread = threadsByRecency(useProfileStore.getState().sessions)[shortcut.index];
        const path = thread && threadPath(thread);
        if (path) void navigate(path);
      }
    }
  }

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // A key that another handler has already dealt with is left alone.
    const shortcut = event.defaultPrevented ? undefined : parseWorkspaceShortcut(event);
    if (!shortcut) return;
    event.preventDefault();
    perform(shortcut);
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
