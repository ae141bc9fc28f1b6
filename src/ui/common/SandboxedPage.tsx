import { type SyntheticEvent, useMemo } from 'react';
import { cn } from '../base/cn.ts';
import { withScriptlessPolicy } from './contentSecurityPolicy.ts';
import { withSafeLinks } from './safeLinks.ts';

interface SandboxedPageProps {
  title: string;
  html: string;
  className?: string;
  /** Opens the links of the page in new tabs. By default, links do nothing. */
  linked?: boolean;
  /** Makes the frame as high as its content, so that it needs no scroll bar. */
  whole?: boolean;
}

function fit({ currentTarget: frame }: SyntheticEvent<HTMLIFrameElement>): void {
  const page = frame.contentDocument!.documentElement;
  // Hide the scroll bar. It would make the text narrower, and so the page higher than measured.
  page.style.overflow = 'hidden';
  const measure = () => (frame.style.height = `${page.offsetHeight}px`);
  new ResizeObserver(() => requestAnimationFrame(measure)).observe(page);
}

/** Shows an HTML page from an untrusted author. The page can't run scripts or load anything. */
export function SandboxedPage({ title, html, className, linked, whole }: SandboxedPageProps) {
  const links = linked ? ' allow-popups allow-popups-to-escape-sandbox' : '';
  return (
    <iframe
      title={title}
      sandbox={`allow-same-origin${links}`}
      srcDoc={useMemo(() => withScriptlessPolicy(withSafeLinks(html)), [html])}
      className={cn('w-full border-0 bg-white scheme-light', className)}
      onLoad={whole ? fit : undefined}
    />
  );
}
