import { useCallback } from 'react';

/** Shows a PDF file by the browser's own means. */
export function PdfFrame({ file, title }: { file: Blob; title: string }) {
  const show = useCallback(
    (frame: HTMLIFrameElement) => {
      // Whatever the service says it is: a page under this address could run scripts of ours.
      const address = URL.createObjectURL(new Blob([file], { type: 'application/pdf' }));
      frame.src = address;
      return () => URL.revokeObjectURL(address);
    },
    [file],
  );
  return <iframe ref={show} title={title} className="min-h-0 w-full flex-1 border-0" />;
}
