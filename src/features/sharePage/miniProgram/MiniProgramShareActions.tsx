import { Link } from 'react-router';
import { miniProgramShareTitle, shareToMiniProgramTimeline } from '#hosts/miniProgramBridge.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { Button } from '#ui/base/Button.tsx';
import { ApertureIcon, ArrowRightIcon, Share2Icon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { ShareCard } from './useMiniProgramShare.ts';

/** Shows the buttons with which a guest in the mini program forwards a moment or gets the application. */
export function MiniProgramShareActions({ card: { title, path } }: { card: ShareCard }) {
  const { t } = useTranslation();
  const show = useToast();
  async function openTimeline(): Promise<void> {
    const opened = await shareToMiniProgramTimeline({ title: miniProgramShareTitle(title), path });
    if (!opened) show(t('ui2.miniProgram.share.timelineFailed'), 'error');
  }
  return (
    <fieldset
      aria-label={t('ui2.miniProgram.share.actions')}
      className="flex flex-wrap justify-center gap-2"
    >
      <Button
        variant="secondary"
        aria-label={t('ui2.miniProgram.share.forward')}
        // A page can't open the mini program's menu for forwarding, so the button explains where the menu is.
        onClick={() => show(t('ui2.miniProgram.share.forwardHint'), 'info')}
      >
        <Share2Icon size={16} />
        {t('ui2.miniProgram.share.forwardLabel')}
      </Button>
      <AsyncButton
        variant="secondary"
        aria-label={t('ui2.miniProgram.share.timeline')}
        onClick={openTimeline}
      >
        <ApertureIcon size={16} />
        {t('ui2.miniProgram.share.timelineLabel')}
      </AsyncButton>
      <Button asChild>
        <Link to={appRoutes.download}>
          {t('ui2.miniProgram.share.getApp')}
          <ArrowRightIcon size={16} />
        </Link>
      </Button>
    </fieldset>
  );
}
