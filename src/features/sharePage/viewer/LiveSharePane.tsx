import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LatestButton, LivePaneFrame } from '#ui/pane/LivePaneFrame.tsx';

interface LiveSharePaneProps {
  title: string;
  /** The data that `children` shows. When the data changes, there is new text. */
  content: unknown;
  isEmpty: boolean;
  /** Shown instead of `children` if the pane is empty. */
  emptyText: string;
  /** Called when the guest scrolls up from the newest text. */
  onReadBack: () => void;
  children: ReactNode;
}

/** Scrolls to new text automatically until the guest scrolls up. Then a button announces new text. */
export function LiveSharePane({
  title,
  content,
  isEmpty,
  emptyText,
  onReadBack,
  children,
}: LiveSharePaneProps) {
  const { t } = useTranslation();
  const scrollRef = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const scrollFollow = useScrollFollow(scrollRef, isEmpty);
  const { atBottom, contentResized } = scrollFollow;

  const reportReadBack = useEffectEvent(onReadBack);
  useEffect(() => {
    if (!atBottom) reportReadBack();
  }, [atBottom]);

  // Text that was already visible when the guest scrolled up isn't new.
  const [seenContent, setSeenContent] = useState(content);
  if (atBottom && seenContent !== content) setSeenContent(content);

  useEffect(() => {
    if (isEmpty) return undefined;
    const sizes = new ResizeObserver(contentResized);
    sizes.observe(scrollRef.current!);
    sizes.observe(body.current!);
    return () => sizes.disconnect();
  }, [isEmpty, contentResized]);

  return (
    <LivePaneFrame
      title={title}
      scrollRef={scrollRef}
      onScroll={scrollFollow.onScroll}
      onWheelCapture={scrollFollow.onWheelCapture}
      latest={
        !isEmpty &&
        !atBottom && (
          <LatestButton
            label={t(seenContent === content ? 'ui2.live.backToLatest' : 'liveShare.newContent')}
            onClick={scrollFollow.scrollToBottom}
          />
        )
      }
    >
      <div ref={body}>
        {isEmpty ? <output className="text-muted">{emptyText}</output> : children}
      </div>
    </LivePaneFrame>
  );
}
