import { useEffect, useRef, useState } from 'react';

/** Long enough for a screen reader to notice the text. */
const shownTimeMs = 3000;

/**
 * Lets screen readers read a text aloud when it changes. Afterwards the element is emptied, because its text also
 * stands elsewhere on the page and would be read twice. Keep the component on the page, because some screen readers
 * ignore a new live region.
 */
export function Announcement({ text }: { text: string }) {
  const [announced, setAnnounced] = useState('');
  const latest = useRef(text);
  useEffect(() => {
    if (latest.current === text) return undefined;
    latest.current = text;
    setAnnounced(text);
    const timer = setTimeout(() => setAnnounced(''), shownTimeMs);
    return () => clearTimeout(timer);
  }, [text]);
  // With `select-none`, a copy of the whole page doesn't contain the text twice.
  return (
    // With `aria-live`, screen readers read the text even while a dialog or menu hides the rest of the page.
    <output aria-live="polite" className="sr-only select-none">
      {announced}
    </output>
  );
}
