import { useEffect } from 'react';
import { untilIdle } from '#base/whenIdle.ts';
import './printedText.css';

/**
 * Makes the browser print the whole text, and not only the part that the window shows. If `subject` is undefined, the
 * window is printed.
 */
export function usePrintedText<Subject>(
  loadWriter: () => Promise<(subject: Subject) => string>,
  subject: Subject | undefined,
): void {
  useEffect(() => {
    if (subject === undefined) return undefined;
    const paper = document.createElement('div');
    paper.className = 'vl-paper';
    const clear = () => paper.remove();
    const leaving = new AbortController();
    const { signal } = leaving;
    // Printing can't wait for code to load, so load it in advance. But let the page load first.
    untilIdle()
      .then(loadWriter)
      .then((write) => {
        if (signal.aborted) return;
        const fill = () => {
          paper.innerHTML = write(subject);
          document.body.append(paper);
        };
        window.addEventListener('beforeprint', fill, { signal });
        window.addEventListener('afterprint', clear, { signal });
      })
      .catch(() => {});
    return () => {
      leaving.abort();
      clear();
    };
  }, [loadWriter, subject]);
}
