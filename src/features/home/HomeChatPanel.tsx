/*
 * Renders the assistant as a resizable column, with a link that opens the current thread on its
 * own page. The width that the user asked for is held in state and passed to `writeHomeChatWidth`
 * on each resize, while the displayed width is computed from it and `homeWidth` on each render.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { EmbeddedChat } from '#features/assistant/chat/EmbeddedChat.ts';
import { activeThread } from '#features/assistant/chat/threads/threadLists.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadPath } from '#routing/threadRoute.ts';
import { Button } from '#ui/base/Button.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { Maximize2Icon } from '#ui/icons/icons.ts';
import {
  HOME_CHAT_WIDTH_BOUNDS,
  homeChatMaxWidth,
  homeChatWidth,
  readHomeChatWidth,
  writeHomeChatWidth,
} from './homeChatWidth.ts';

interface HomeChatPanelProps {
  /** Width of the record page together with this panel, in pixels. */
  homeWidth: number;
}

/** Shows the assistant beside the record page. */
export function HomeChatPanel({ homeWidth }: HomeChatPanelProps) {
  const { t } = useTranslation();
  // The function itself is passed, not its result, so that the stored width is read only on the
  // first render.
  const [requestedWidth, setRequestedWidth] = useState(readHomeChatWidth);
  // This is state instead of a ref, because `EmbeddedChat` needs the header element as its
  // container. The first render has no element yet; setting it causes a second render, which
  // mounts the chat.
  const [actions, setActions] = useState<HTMLElement | null>(null);
  const path = useChatStore((chat) => threadPath(activeThread(chat)));
  // When `homeWidth` changes, only this derived value follows, and the requested width stays as it
  // was.
  const width = homeChatWidth(homeWidth, requestedWidth);

  // Called without a width, this clears the request in both the state and the storage helper.
  function resize(next?: number): void {
    const newWidth = next === undefined ? undefined : homeChatWidth(homeWidth, next);
    setRequestedWidth(newWidth);
    writeHomeChatWidth(newWidth);
  }

  return (
    <aside
      aria-label={t('chat.title')}
      className="relative flex h-full min-w-0 flex-none flex-col border-l border-line bg-bg"
      style={{ width }}
    >
      <ResizeHandle
        edge="start"
        width={width}
        min={HOME_CHAT_WIDTH_BOUNDS.min}
        max={homeChatMaxWidth(homeWidth)}
        label={t('ui2.home.resizeChat')}
        onResize={resize}
        onReset={() => resize()}
      />
      <header className="flex h-14 flex-none items-center gap-1 border-b border-line pr-2 pl-4">
        <h2 className="flex-1 truncate font-semibold">{t('chat.title')}</h2>
        <span ref={setActions} className="flex" />
        <Button asChild variant="ghost" size="icon-sm" tooltip={t('assistant.openFull')}>
          <Link to={path ?? appRoutes.chat} aria-label={t('assistant.openFull')}>
            <Maximize2Icon size={17} />
          </Link>
        </Button>
      </header>
      <div className="flex min-h-0 flex-1 flex-col">
        {actions && <EmbeddedChat kind="panel" historyContainer={actions} />}
      </div>
    </aside>
  );
}
