/*
 * Gives the feedback dialog a page of its own, with a button that opens it again after closing.
 * The dialog stays mounted while closed, so unsent text is still there on reopening. It gets no
 * `personal`, so it uses the general wording.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { FeedbackDialog } from './FeedbackDialog.tsx';

/** Shows the feedback dialog to visitors of a conference who had to sign in first. */
export default function FeedbackPage() {
  const { t } = useTranslation();
  // Starts as true, so visitors can write at once without pressing the button.
  const [writing, setWriting] = useState(true);
  return (
    <PublicPageShell backFallback={appRoutes.home}>
      <PageFrame width="read">
        <PageHeader title={t('feedback.title')} description={t('feedback.contentPlaceholder')} />
        <PageSection>
          <Button aria-haspopup="dialog" className="self-start" onClick={() => setWriting(true)}>
            {t('conference.sharing.feedback')}
          </Button>
        </PageSection>
      </PageFrame>
      <FeedbackDialog open={writing} onClose={() => setWriting(false)} />
    </PublicPageShell>
  );
}
