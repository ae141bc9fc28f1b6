import {
  type FocusEvent,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';

const floating =
  '[role="menu"], [role="dialog"], [role="alertdialog"], [role="listbox"], [popover]';

/** Runs `work` when the current press has ended and its click has reached its target. */
function afterPress(work: () => void): void {
  const listening = new AbortController();
  const end = () => {
    listening.abort();
    setTimeout(work);
  };
  for (const event of ['pointerup', 'pointercancel'])
    document.addEventListener(event, end, { signal: listening.signal });
}

/** Folds an empty composer when the user leaves it: `onFold` replaces the composer with a button of a single line. */
export function useFolding(
  rootRef: RefObject<HTMLElement | null>,
  { isEmpty, onFold }: { isEmpty: boolean; onFold: () => void },
) {
  const [isExpanded, setExpanded] = useState(false);
  /** Whether the user has pressed outside the composer, which folds it after the press. */
  const isPressedOutside = useRef(false);
  const isOutside = (target: EventTarget | null) =>
    target instanceof Element && !rootRef.current!.contains(target) && !target.closest(floating);

  const foldAfterPress = useEffectEvent(({ target }: Event) => {
    if (isPressedOutside.current || !isOutside(target)) return;
    isPressedOutside.current = true;
    // Folding moves the rest of the page, and the click would miss its target.
    afterPress(() => {
      isPressedOutside.current = false;
      onFold();
    });
  });
  const isFoldable = isExpanded && isEmpty;
  useEffect(() => {
    if (!isFoldable) return undefined;
    const listener = (event: Event) => foldAfterPress(event);
    // Listen in the capture phase, because other handlers may stop the event.
    document.addEventListener('pointerdown', listener, true);
    return () => document.removeEventListener('pointerdown', listener, true);
  }, [isFoldable]);

  return {
    isFolded: isEmpty && !isExpanded,
    expand: () => setExpanded(true),
    handlers: {
      onFocus: () => setExpanded(true),
      onBlur({ relatedTarget }: FocusEvent) {
        if (isEmpty && !isPressedOutside.current && isOutside(relatedTarget)) onFold();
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
