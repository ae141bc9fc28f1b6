import { Children, createContext, isValidElement, useContext, type ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { PageHeader } from './PageHeader.tsx';

interface PageFrameProps {
  width?: 'standard' | 'read' | 'wide';
  /** Shown below the page's headers. Doesn't scroll. */
  pinned?: ReactNode;
  className?: string;
  bodyClassName?: string;
  children?: ReactNode;
}

/** False inside a `PageFrame`, because a page inside another page has no separate head and body. */
const FrameScope = createContext(true);

const isHeader = (child: ReactNode) => isValidElement(child) && child.type === PageHeader;

/** Splits a page into a fixed head and a body that scrolls. */
export function PageFrame({
  width = 'standard',
  pinned,
  className,
  bodyClassName,
  children,
}: PageFrameProps) {
  if (!useContext(FrameScope)) {
    return (
      <div className={cn('vl-u2-page', className)} data-width={width}>
        {pinned}
        {children}
      </div>
    );
  }
  const parts = Children.toArray(children);
  const headers = parts.filter(isHeader);
  return (
    <FrameScope value={false}>
      <div className={cn('vl-u2-page', className)} data-width={width} data-frame="">
        {(headers.length > 0 || pinned) && (
          <div className="vl-u2-page__head">
            {headers}
            {pinned}
          </div>
        )}
        <div className={cn('vl-u2-page__body', bodyClassName)} data-scroll-region="">
          {parts.filter((part) => !isHeader(part))}
        </div>
      </div>
    </FrameScope>
  );
}
