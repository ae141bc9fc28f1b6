import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import { uncoverPage } from './uncoverPage.ts';

/** The way from a moment in the pane to its page. */
export function OpenMomentLink({ id }: { id: number }) {
  const { t } = useTranslation();
  return (
    <Link
      to={appRoutes.moment(id)}
      className="inline-flex items-center gap-0.5 rounded-sm font-medium text-accent underline-offset-4 hover:underline"
      onClick={uncoverPage}
    >
      {t('ui2.shell.review.openMoment')}
      <ArrowUpRightIcon size={13} />
    </Link>
  );
}
