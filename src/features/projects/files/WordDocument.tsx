/*
 * Converts a Word file to HTML with `docx-preview` and shows the result in a sandboxed frame. An
 * effect runs the conversion for each new `file`, in an element that isn't attached to the page,
 * and passes the markup on as a string. A skeleton is shown until the first result, and a failure
 * goes to `onFailure`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { SandboxedPage } from '#ui/common/SandboxedPage.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

interface WordDocumentProps {
  title: string;
  file: Blob;
  onFailure: () => void;
}

const styles = `
  body { margin: 0; color: black; }
  .docx-wrapper { padding: 0; background: none; }
  .docx-wrapper > section.docx { box-sizing: border-box; max-width: 100%; margin: 0 0 8px; padding: clamp(16px, 6%, 72px) !important; box-shadow: none; }
  img { max-width: 100%; }
  table { max-width: 100%; }
`;

/** Shows a Word document. A sandboxed frame keeps the document's styles away from the rest of the page. */
export function WordDocument({ title, file, onFailure }: WordDocumentProps) {
  const [html, setHtml] = useState<string>();
  // Calls the latest `onFailure` without making it a dependency of the effect. A caller that
  // passes a new function on each render would otherwise restart the conversion.
  const fail = useEffectEvent(onFailure);
  useEffect(() => {
    let isShown = true;
    async function render(): Promise<void> {
      const { renderAsync } = await import('docx-preview');
      const body = document.createElement('div');
      // Without a style container, the styles are written into `body` too, so `innerHTML` includes
      // them. `useBase64URL` embeds images in the markup, which keeps the string complete on its
      // own.
      await renderAsync(file, body, undefined, {
        ignoreWidth: true,
        ignoreHeight: true,
        renderAltChunks: false,
        useBase64URL: true,
      });
      if (isShown) setHtml(`<!doctype html><style>${styles}</style>${body.innerHTML}`);
    }
    // After a change of `file` or an unmount, `isShown` is false, so a late failure of the old
    // file isn't reported for the new one.
    render().catch(() => isShown && fail());
    return () => void (isShown = false);
  }, [file]);
  return html === undefined ? (
    <Skeleton className="h-64" />
  ) : (
    <SandboxedPage linked whole title={title} html={html} className="rounded-sm" />
  );
}
