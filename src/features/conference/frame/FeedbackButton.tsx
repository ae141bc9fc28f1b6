/*
 * Renders a button that opens a feedback window. Signed-in users get the feedback form and others
 * get a prompt to sign in; both take the same two properties, so the button treats them alike.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { besideThisPage } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { MessageSquareWarningIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

/**
 * The form's module is imported dynamically, which keeps it out of the code that loads with the
 * button.
 */
const FeedbackDialog = lazyPart(
  'feedback-dialog',
  async () => (await import('#features/feedback/FeedbackDialog.tsx')).FeedbackDialog,
);

interface OpenWindow {
  open: boolean;
  onClose: () => void;
}

/**
 * Asks a guest to sign in before writing feedback. The link opens a new tab, so that the conference page stays open.
 */
function SignInToWrite(window: OpenWindow) {
  // Here window is the component's properties, not the browser's global object. Following the link
  // also closes this prompt.
  const { t } = useTranslation();
  return (
    <FloatingSheet {...window} title={t('conference.sharing.feedback')}>
      <div className="grid gap-4">
        <p>{t('conference.sharing.feedbackLogin')}</p>
        <Button asChild className="justify-self-end">
          <Link to={appRoutes.feedback} {...besideThisPage()} onClick={window.onClose}>
            {t('conference.sharing.login')}
          </Link>
        </Button>
      </div>
    </FloatingSheet>
  );
}

export function FeedbackButton() {
  const { t } = useTranslation();
  const signedIn = useAuthStore(({ authed }) => authed);
  // The first click sets wanted, and closing keeps it. The window is therefore not rendered before
  // it is needed, but stays mounted afterwards with open set to false.
  const [{ open, wanted }, setState] = useState({ open: false, wanted: false });
  const label = t('conference.sharing.feedback');
  const Window = signedIn ? FeedbackDialog : SignInToWrite;
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        tooltip
        aria-label={label}
        aria-haspopup="dialog"
        onClick={() => setState({ open: true, wanted: true })}
      >
        <MessageSquareWarningIcon size={14} />
        <span className="max-lg:hidden">{label}</span>
      </Button>
      {wanted && <Window open={open} onClose={() => setState({ open: false, wanted })} />}
    </>
  );
}
