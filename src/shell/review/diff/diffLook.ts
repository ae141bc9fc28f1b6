/**
 * Holds the class names that the unified and the split table share, so that both look alike.
 */
export const tableLook = 'w-full table-fixed border-collapse font-mono text-xs';
export const numberCell = 'px-1.5 text-end align-top text-faint tabular-nums select-none';
export const textCell = 'px-2 align-top whitespace-pre-wrap wrap-anywhere';

export const lineTones = {
  added: 'bg-success/12',
  removed: 'bg-danger/12',
  context: '',
  empty: 'bg-surface/60',
};
