/*
 * Renders a link styled as a sidebar row, which leads to the timeline unless the caller passes
 * another path; the cast types that prop as a plain string.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { ArrowRightIcon } from '#ui/icons/icons.ts';

/** Links from the latest recordings to all of them. */
export function AllHistoryLink({ to = appRoutes.timeline as string }) {
  const { t } = useTranslation();
  return (
    <Link to={to} className="vl-row text-muted hover:text-ink">
      <span className="min-w-0 truncate">{t('ui2.shell.workspace.allHistory')}</span>
      <ArrowRightIcon size={16} className="shrink-0" />
    </Link>
  );
}
