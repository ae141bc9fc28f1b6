import { type SyntheticEvent, useMemo } from 'react';
import { cn } from '../base/cn.ts';
import { withStillPolicy } from './contentSecurityPolicy.ts';
import { withTameLinks } from './tameLinks.ts';

interface SandboxedPageProps {
  title: string;
  html: string;
  className?: string;
  /** Its links open, each in a tab of its own. Otherwise they lead nowhere. */
  linked?: boolean;
  /** As high as its content. */
  whole?: boolean;
}

function fit({ currentTarget: frame }: SyntheticEvent<HTMLIFrameElement>): void {
  const page = frame.contentDocument!.documentElement;
  // A bar to scroll by would narrow the page, and make it higher still.
  page.style.overflow = 'hidden';
  const measure = () => (frame.style.height = `${page.offsetHeight}px`);
  new ResizeObserver(() => requestAnimationFrame(measure)).observe(page);
}

/** A page that somebody else wrote. It runs no scripts, and loads nothing from elsewhere. */
export function SandboxedPage({ title, html, className, linked, whole }: SandboxedPageProps) {
  const links = linked ? ' allow-popups allow-popups-to-escape-sandbox' : '';
  return (
    <iframe
      title={title}
      sandbox={`allow-same-origin${links}`}
      srcDoc={useMemo(() => withStillPolicy(withTameLinks(html)), [html])}
      className={cn('w-full border-0 bg-white scheme-light', className)}
      onLoad={whole ? fit : undefined}
    />
  );
}
