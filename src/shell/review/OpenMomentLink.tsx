import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { staysHere } from '#ui/environment/staysHere.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

interface OpenMomentLinkProps {
  id: number;
  /** Id of the cited segment in the transcript. */
  segmentId?: string;
}

/** Links from a moment in the review pane to its page. */
export function OpenMomentLink({ id, segmentId }: OpenMomentLinkProps) {
  const { t } = useTranslation();
  const query = segmentId && new URLSearchParams({ tab: 'transcript', segment_id: segmentId });
  return (
    <Link
      to={query ? `${appRoutes.moment(id)}?${query}` : appRoutes.moment(id)}
      className="inline-flex items-center gap-0.5 rounded-sm font-medium text-accent underline-offset-4 hover:underline"
      // Close the pane, because the page shows the same transcript.
      onClick={(event) => staysHere(event) && useShellLayoutStore.getState().setReviewOpen(false)}
    >
      {t('ui2.shell.review.openMoment')}
      <ArrowUpRightIcon size={13} />
    </Link>
  );
}
