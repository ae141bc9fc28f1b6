import { useEffect, useEffectEvent, useRef } from 'react';
import { isLinkAddress } from '#base/isLinkAddress.ts';

/** Another member wrote it: its links must neither run anything nor know where they were opened. */
function tameLinks(page: ShadowRoot): void {
  for (const link of page.querySelectorAll('a')) {
    if (!isLinkAddress(link.getAttribute('href') ?? '')) {
      link.removeAttribute('href');
      continue;
    }
    link.target = '_blank';
    link.rel = 'noopener noreferrer';
  }
}

const look = `
  .docx-wrapper { padding: 0; background: none; }
  .docx-wrapper > section.docx { box-sizing: border-box; max-width: 100%; margin: 0 0 8px; padding: clamp(16px, 6%, 72px) !important; box-shadow: none; }
  img { max-width: 100%; }
  table { max-width: 100%; }
`;

/** A document of Word. Its styles stay inside it. */
export function WordDocument({ file, onFailure }: { file: Blob; onFailure: () => void }) {
  const host = useRef<HTMLDivElement>(null);
  const fail = useEffectEvent(onFailure);
  useEffect(() => {
    let isShown = true;
    async function render(): Promise<void> {
      const { renderAsync } = await import('docx-preview');
      const body = document.createElement('div');
      await renderAsync(file, body, undefined, {
        ignoreWidth: true,
        ignoreHeight: true,
        renderAltChunks: false,
        useBase64URL: true,
      });
      if (!isShown) return;
      const page = host.current!.shadowRoot ?? host.current!.attachShadow({ mode: 'open' });
      const style = document.createElement('style');
      style.textContent = look;
      page.replaceChildren(body, style);
      tameLinks(page);
    }
    render().catch(() => isShown && fail());
    return () => void (isShown = false);
  }, [file]);
  return <div ref={host} className="rounded-sm bg-white text-black scheme-light contain-content" />;
}
