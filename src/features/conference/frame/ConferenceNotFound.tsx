/*
 * Shows a centred message with a button-styled link to the conference list; the link's properties
 * come from useConferenceLink, like those of the other conference links, and not from the bare
 * route.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { useConferenceLink } from '../useConferenceLink.ts';

/** Reports that a conference doesn't exist, and links to all conferences. */
export function ConferenceNotFound() {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  return (
    <div className="grid justify-items-center gap-3 py-16 text-center">
      <p>{t('conference.notFound')}</p>
      <Button asChild variant="ghost">
        <Link {...linkTo(appRoutes.conferences)}>{t('conference.listTitle')}</Link>
      </Button>
    </div>
  );
}
