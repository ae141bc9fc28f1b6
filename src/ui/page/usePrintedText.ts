import { useEffect } from 'react';
import { untilIdle } from '#base/whenIdle.ts';
import './printedText.css';

/** Puts a whole text on paper, where the window shows a part of it and much around it. Without a subject, the window is printed. */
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
    // Printing waits for nothing: what writes the text must be there before, but not before the text can be read.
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
