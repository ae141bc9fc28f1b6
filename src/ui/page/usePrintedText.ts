import { useEffect, useEffectEvent } from 'react';
import './printedText.css';

/**
 * Makes the browser print the whole text, given as HTML, and not only the part that the window shows. If `write` returns
 * undefined, the window is printed.
 */
export function usePrintedText(write: () => string | undefined): void {
  const writeNow = useEffectEvent(write);
  useEffect(() => {
    const paper = document.createElement('div');
    paper.className = 'vl-paper';
    const clear = () => paper.remove();
    const fill = () => {
      const html = writeNow();
      if (html === undefined) return;
      paper.innerHTML = html;
      document.body.append(paper);
    };
    window.addEventListener('beforeprint', fill);
    window.addEventListener('afterprint', clear);
    return () => {
      window.removeEventListener('beforeprint', fill);
      window.removeEventListener('afterprint', clear);
      clear();
    };
  }, []);
}
