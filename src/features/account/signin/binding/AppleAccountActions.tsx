import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { AppleSignInButton } from '../external/AppleSignInButton.tsx';

interface AppleAccountActionsProps {
  bound: boolean;
  canBind: boolean;
  /** Whether the account has another sign-in method. Without one, the user could no longer sign in. */
  canUnbind: boolean;
  busy: boolean;
  onBind: () => void;
  onUnbind: () => Promise<boolean>;
}

/** Buttons that link an Apple ID to the account or remove the link. */
export function AppleAccountActions({
  bound,
  canBind,
  canUnbind,
  busy,
  onBind,
  onUnbind,
}: AppleAccountActionsProps) {
  const { t } = useTranslation();
  const [asking, setAsking] = useState(false);
  const showToast = useToast();
  const askToUnbind = () => {
    if (canUnbind) setAsking(true);
    // Touch screens don't show the tooltip, so show its text as a toast.
    else showToast(t('appleSignIn.keepLogin'), 'info');
  };
  const unbind = async () => {
    if (await onUnbind()) setAsking(false);
  };
  return (
    <>
      {!bound && canBind && (
        <AppleSignInButton size="sm" onClick={ignoreDoubleClick(onBind)} busy={busy} />
      )}
      {bound && (
        <Button
          variant="secondary"
          size="sm"
          className={canUnbind ? undefined : 'opacity-45'}
          disabled={busy}
          aria-disabled={!canUnbind}
          tooltip={!canUnbind && t('appleSignIn.keepLogin')}
          onClick={askToUnbind}
        >
          {t('appleSignIn.unlink')}
        </Button>
      )}
      <ConfirmDialog
        open={asking}
        title={t('appleSignIn.unlink')}
        description={t('appleSignIn.unlinkHint')}
        confirmLabel={t('appleSignIn.unlink')}
        danger
        onConfirm={unbind}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
