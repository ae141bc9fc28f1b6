import { cn } from '#ui/base/cn.ts';

const colours = {
  running: 'bg-blue motion-safe:animate-pulse',
  attention: 'bg-warn',
  error: 'bg-danger',
};

/** Shows at a glance that something is going on in a row. */
export const StatusDot = ({ status }: { status: keyof typeof colours | 'idle' }) => (
  <span
    aria-hidden
    data-status={status}
    className={cn('size-1.5 shrink-0 rounded-full', status === 'idle' ? 'hidden' : colours[status])}
  />
);
