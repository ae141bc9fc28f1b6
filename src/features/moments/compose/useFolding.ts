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

/** Folds an empty composer into a single line when the user leaves it. */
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
      // Folding moves the rest of the page, so wait until the click has reached its target.
      const foldLater = () =>
        setTimeout(() => {
          if (!isPressed.current) return;
          isPressed.current = false;
          onFold();
        });
      document.addEventListener('pointerup', foldLater, { once: true });
      document.addEventListener('pointercancel', foldLater, { once: true });
    };
    // Listen in the capture phase, because other handlers may stop the event.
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
      // Handle the key in the capture phase, before the editor does. Ignore keys that are pressed in a menu of the
      // composer.
      onKeyDownCapture({ key, target }: KeyboardEvent) {
        const isElsewhere = !rootRef.current!.contains(target as Element);
        if (key !== 'Escape' || isElsewhere || !isEmpty) return;
        onFold();
      },
    },
  };
}
