import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { useFocusReturn } from '#ui/environment/focusReturn.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { useIsReviewBeside } from './useIsReviewBeside.ts';

const SpeakerReviewPanel = lazyPart(
  'speaker-review-panel',
  async () => (await import('../../speakerReview/SpeakerReviewPanel.tsx')).SpeakerReviewPanel,
);

interface ReviewProps {
  review: MomentWorkspace['speakers']['review'];
  onClose: () => void;
}

/**
 * Shows the speaker review in a corner. The page stays visible, so that the user can read the transcript while naming
 * the speakers.
 */
function ReviewBeside({ review, onClose }: ReviewProps) {
  const panel = useRef<HTMLElement>(null);
  const returnFocus = useFocusReturn(true);
  useCloseByEscape(true, onClose);
  const leaveFocus = useEffectEvent(() => {
    // If the panel opened automatically, there is no earlier focus to restore, so focus the page.
    if (!returnFocus()) document.getElementById('vl-main')?.focus({ preventScroll: true });
  });
  useLayoutEffect(() => {
    const element = panel.current!;
    return () => {
      if (element.contains(document.activeElement)) leaveFocus();
    };
  }, []);
  return createPortal(
    <aside ref={panel} data-speaker-review-floating="" className="fixed right-6 bottom-6 z-60 w-88">
      <SpeakerReviewPanel framed review={review} onClose={onClose} />
    </aside>,
    document.body,
  );
}

/** Lets the user name the speakers of the moment: on wide screens in a corner of the page, otherwise in a sheet. */
export function DetailSpeakerReview({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const isBeside = useIsReviewBeside();
  const { review, reviewShown, setReviewOpen } = workspace.speakers;
  const close = () => setReviewOpen(false);
  if (isBeside) return reviewShown && <ReviewBeside review={review} onClose={close} />;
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
}
