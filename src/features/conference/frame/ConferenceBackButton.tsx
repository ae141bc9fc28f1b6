import { useLocation, useNavigate } from 'react-router';
import { goBackTo, useCurrentPath } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { useTranslation } from '#texts/texts.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { needsConferenceChrome } from '../navigation.ts';
import { parentPage } from './parentPage.ts';

/** The way back from a session leads to its conference; from other pages, to where the user came from. */
export function ConferenceBackButton({ className }: { className?: string }) {
  const { t } = useTranslation();
  const { state } = useLocation();
  const navigate = useNavigate();
  const path = useCurrentPath();
  const page = useCurrentPage();
  const target = needsConferenceChrome(path) ? page?.parent : undefined;

  function goBack() {
    if (!target) goBackTo(parentPage(path));
    // A broadcast goes on in the page that sends it.
    else if (page!.parentInNewTab) window.open(target, '_blank', 'noopener,noreferrer');
    else void navigate(target, { state });
  }
  return (
    <BackButton
      label={t((target && page!.parentLabel) || 'common.back')}
      showLabel
      className={className}
      onClick={goBack}
    />
  );
}
