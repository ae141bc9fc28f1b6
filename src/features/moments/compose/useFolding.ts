import {
  type FocusEvent,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react';

const floating =
  '[role="menu"], [role="dialog"], [role="alertdialog"], [role="listbox"], [popover]';

/** An empty composer is a single line while nobody uses it. */
export function useFolding(
  rootRef: RefObject<HTMLElement | null>,
  { isEmpty, onFold }: { isEmpty: boolean; onFold: () => void },
) {
  const [isExpanded, setExpanded] = useState(false);
  const isPressed = useRef(false);
  const isOutside = (target: EventTarget | null) =>
    target instanceof Element && !rootRef.current!.contains(target) && !target.closest(floating);

  const watches = isExpanded && isEmpty;
  useEffect(() => {
    if (!watches) return undefined;
    const foldOutside = ({ target }: Event) => {
      if (!isOutside(target)) return;
      isPressed.current = true;
      // Folding moves the page: the press must still land on what it was aimed at.
      const foldLater = () =>
        setTimeout(() => {
          if (!isPressed.current) return;
          isPressed.current = false;
          onFold();
        });
      document.addEventListener('pointerup', foldLater, { once: true });
      document.addEventListener('pointercancel', foldLater, { once: true });
    };
    // Ahead of the handlers that keep a press to themselves.
    document.addEventListener('pointerdown', foldOutside, true);
    return () => document.removeEventListener('pointerdown', foldOutside, true);
  });

  return {
    isFolded: isEmpty && !isExpanded,
    expand: () => setExpanded(true),
    handlers: {
      onFocus: () => setExpanded(true),
      onBlur({ relatedTarget }: FocusEvent) {
        if (isEmpty && !isPressed.current && isOutside(relatedTarget)) onFold();
      },
      // Ahead of the text, which would take the key for itself. A menu that was opened from here keeps it.
      onKeyDownCapture({ key, target }: KeyboardEvent) {
        const isElsewhere = !rootRef.current!.contains(target as Element);
        if (key !== 'Escape' || isElsewhere || !isEmpty) return;
        onFold();
      },
    },
  };
}
