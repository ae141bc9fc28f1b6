import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Share2Icon } from '#ui/icons/icons.ts';
import { type SelectedText, selectedTextIn } from './selectedText.ts';

interface SelectionSharePopupProps {
  onShare?: (text: string) => void;
  children: ReactNode;
}

/** Offers to make a poster of the sentence that the user selects. */
export function SelectionSharePopup({ onShare, children }: SelectionSharePopupProps) {
  const { t } = useTranslation();
  const content = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState<SelectedText>();

  useEffect(() => {
    const element = content.current!;
    const look = () => setSelected(selectedTextIn(element));
    let frame = 0;
    const lookSoon = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(look);
    };
    const listening = new AbortController();
    const { signal } = listening;
    // Without a selection there is nothing that a scroll could move, and to ask for it at each step holds up the frame.
    let hasSelection = false;
    const followSelection = () => {
      hasSelection = document.getSelection()?.isCollapsed === false;
      lookSoon();
    };
    document.addEventListener('selectionchange', followSelection, { signal });
    window.addEventListener('resize', lookSoon, { signal });
    const followScroll = () => hasSelection && lookSoon();
    window.addEventListener('scroll', followScroll, { signal, capture: true, passive: true });
    element.addEventListener('pointerup', look, { signal });
    element.addEventListener('keyup', look, { signal });
    return () => {
      listening.abort();
      cancelAnimationFrame(frame);
    };
  }, []);

  function share({ text }: SelectedText) {
    onShare?.(text);
    setSelected(undefined);
    getSelection()?.removeAllRanges();
  }

  return (
    <div ref={content}>
      {children}
      {onShare &&
        selected &&
        createPortal(
          <Button
            size="sm"
            className="fixed z-60 w-max -translate-x-1/2 shadow-lg"
            style={{ left: selected.left, top: selected.top }}
            // The press must not take the selection away.
            onPointerDown={(event) => event.preventDefault()}
            onClick={() => share(selected)}
          >
            <Share2Icon size={14} />
            {t('quotePoster.shareSelection')}
          </Button>,
          document.body,
        )}
    </div>
  );
}
