import { createContext, useContext } from 'react';
import type { NavigateOptions, To } from 'react-router';

/** What commands can read about the current page and recording, and the actions that they can use. */
export interface CommandScope {
  /** Id of the project that the page belongs to. */
  projectId?: string;
  /** Whether the sidebar lists projects and threads instead of recordings. */
  atWork: boolean;
  /** Whether a recording is running. */
  capturing: boolean;
  dark: boolean;
  /** Opens a page. Also closes a sidebar or review pane that would cover the page. */
  go: (to: To, options?: NavigateOptions) => Promise<void>;
  /** Opens one of the main pages, which replaces the current entry in the browser's history. */
  goToTab: (to: To) => void;
  /** Undefined if the theme is always light or always dark. */
  setDark?: (dark: boolean) => void;
  /** Signs the user out after a confirmation. */
  signOut: () => void;
}

export const CommandScopeContext = createContext<CommandScope | undefined>(undefined);

export const useCommandScope = (): CommandScope => useContext(CommandScopeContext)!;
