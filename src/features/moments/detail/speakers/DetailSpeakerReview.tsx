import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';

const SpeakerReviewPanel = lazyPart(
  'speaker-review-panel',
  async () => (await import('../../speakers/SpeakerReviewPanel.tsx')).SpeakerReviewPanel,
);

/** Asks who spoke in the moment: beside the page where there is room, else over it. */
export function DetailSpeakerReview({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const isBeside = useMediaQuery('(min-width: 64rem)');
  const { review, reviewShown, setReviewOpen } = workspace.speakers;
  const close = () => setReviewOpen(false);
  const standsBeside = isBeside && reviewShown;
  useEffect(() => {
    if (!standsBeside) return undefined;
    // Notices stand beside it, not over it.
    const { style } = document.documentElement;
    style.setProperty('--vl-ui2-toast-right', 'calc(22rem + 36px)');
    return () => void style.removeProperty('--vl-ui2-toast-right');
  }, [standsBeside]);
  if (!isBeside)
    return (
      <FloatingSheet
        open={reviewShown}
        onClose={close}
        placement="bottom"
        ariaLabel={t('speakerReview.title')}
      >
        <SpeakerReviewPanel review={review} onClose={close} />
      </FloatingSheet>
    );
  if (!reviewShown) return null;
  return createPortal(
    <aside data-speaker-review-floating="" className="fixed right-6 bottom-6 z-60 w-88">
      <SpeakerReviewPanel framed review={review} onClose={close} />
    </aside>,
    document.body,
  );
}
