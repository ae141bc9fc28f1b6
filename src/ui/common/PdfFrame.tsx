import { useCallback } from 'react';

/** Shows a PDF file with the browser's own viewer. */
export function PdfFrame({ file, title }: { file: Blob; title: string }) {
  const show = useCallback(
    (frame: HTMLIFrameElement) => {
      // Always set the type to PDF. With the type HTML, the file could run scripts with access to this application.
      const address = URL.createObjectURL(new Blob([file], { type: 'application/pdf' }));
      frame.src = address;
      return () => URL.revokeObjectURL(address);
    },
    [file],
  );
  return <iframe ref={show} title={title} className="min-h-0 w-full flex-1 border-0" />;
}
