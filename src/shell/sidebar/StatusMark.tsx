import { cn } from '#ui/base/cn.ts';
import { AlertIcon } from '#ui/icons/icons.ts';

const colours = {
  running: 'bg-blue motion-safe:animate-pulse',
  attention: 'bg-warn',
};

/** Shows whether the item in a row is running, needs attention or has failed. */
export function StatusMark({ status }: { status: keyof typeof colours | 'error' | 'idle' }) {
  if (status === 'idle') return null;
  if (status === 'error') return <AlertIcon size={14} className="shrink-0 text-danger" />;
  return <span aria-hidden className={cn('size-1.5 shrink-0 rounded-full', colours[status])} />;
}
