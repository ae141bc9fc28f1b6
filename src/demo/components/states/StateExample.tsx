/*
 * Supplies the frame that the state examples share: `StateGroup` gives a heading, a hint and a
 * grid, and `StateExample` is a labelled card inside it.
 */
import type { ReactNode } from 'react';
import { Card } from '#ui/common/Card.tsx';

interface StateGroupProps {
  /**
   * Needed only if the group should be reachable by an anchor; without it the attribute is left
   * out.
   */
  id?: string;
  title: string;
  hint: string;
  children: ReactNode;
}

/**
 * Children may shrink below their content width, so a long line cannot push a grid column wider
 * than its share.
 */
export const StateGroup = ({ id, title, hint, children }: StateGroupProps) => (
  <div id={id} className="mt-2 scroll-mt-6" lang="zh-CN">
    <h3 className="text-base font-semibold">{title}</h3>
    <p className="mb-4 text-muted">{hint}</p>
    <div className="grid gap-4 md:grid-cols-2 [&>*]:min-w-0">{children}</div>
  </div>
);

interface StateExampleProps {
  label: string;
  /** The places in the application that show this state. */
  where: string;
  children: ReactNode;
}

export const StateExample = ({ label, where, children }: StateExampleProps) => (
  <Card className="px-4">
    <p className="flex flex-wrap justify-between gap-x-4 text-xs">
      <span className="font-medium text-accent">{label}</span>
      <span className="text-muted">{where}</span>
    </p>
    <div className="grid flex-1 place-content-center justify-items-center gap-4 grid-cols-[minmax(0,1fr)]">
      {children}
    </div>
  </Card>
);
