import { cn } from '#ui/base/cn.ts';
import { PlusIcon } from '#ui/icons/icons.ts';

interface EmptyActionProps {
  nested?: boolean;
  onClick: () => void;
  children: string;
}

/** Shown in an empty list. A click creates the first item. */
export const EmptyAction = ({ nested, onClick, children }: EmptyActionProps) => (
  <button
    type="button"
    className={cn('vl-row text-muted hover:text-ink', nested && 'pl-8')}
    onClick={onClick}
  >
    <PlusIcon size={16} className="shrink-0" />
    <span className="min-w-0 truncate">{children}</span>
  </button>
);
