/*
 * Follows the text selection inside its children and offers a button that passes the selected text
 * to onShare. Events in the document lead to a new measurement, whose result is kept as state and
 * places the button. Changes of the selection, resizing and scrolling wait for the next frame,
 * while pointerup and keyup measure at once.
 */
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

/** Shows a share button above selected text. */
export function SelectionSharePopup({ onShare, children }: SelectionSharePopupProps) {
  const { t } = useTranslation();
  const content = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState<SelectedText>();

  useEffect(() => {
    const element = content.current!;
    const updateSelection = () => setSelected(selectedTextIn(element));
    let frame = 0;
    const updateSoon = () => {
      // Replacing the waiting frame means that many events before it cause a single measurement.
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(updateSelection);
    };
    const listening = new AbortController();
    const { signal } = listening;
    // Ignore scroll events while no text is selected, because reading the selection is slow.
    let hasSelection = false;
    const followSelection = () => {
      hasSelection = document.getSelection()?.isCollapsed === false;
      updateSoon();
    };
    document.addEventListener('selectionchange', followSelection, { signal });
    window.addEventListener('resize', updateSoon, { signal });
    const followScroll = () => hasSelection && updateSoon();
    // Scroll events of inner elements don't bubble, so capture is needed to notice them. The
    // button has a fixed position and would otherwise stay behind the text.
    window.addEventListener('scroll', followScroll, { signal, capture: true, passive: true });
    element.addEventListener('pointerup', updateSelection, { signal });
    element.addEventListener('keyup', updateSelection, { signal });
    return () => {
      // The signal removes all the listeners, but not a frame already requested, which has to be
      // cancelled separately.
      listening.abort();
      cancelAnimationFrame(frame);
    };
  }, []);

  // Uses the text stored at the last measurement, then clears both the state and the browser's
  // selection, so that the button doesn't reappear.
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
            // Without this, pressing the button would clear the selection.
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
