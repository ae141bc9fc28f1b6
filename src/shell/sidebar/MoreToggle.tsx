/*
 * Renders a button whose label and `aria-expanded` follow `all`; the parent owns that state and
 * has to update it in `onChange`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';

interface MoreToggleProps {
  all: boolean;
  nested?: boolean;
  /**
   * Receives the state to switch to, not the present one.
   */
  onChange: (all: boolean) => void;
}

/** Switches between the whole list and its first items. */
export function MoreToggle({ all, nested, onChange }: MoreToggleProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-expanded={all}
      className={cn('vl-row text-xs text-faint hover:text-ink', nested && 'pl-8')}
      onClick={() => onChange(!all)}
    >
      {t(all ? 'ui2.shell.sidebar.showLess' : 'ui2.shell.sidebar.showMore')}
    </button>
  );
}
