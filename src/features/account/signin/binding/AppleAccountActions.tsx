import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { onceClicked } from '#ui/base/onceClicked.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { AppleSignInButton } from '../external/AppleSignInButton.tsx';

interface AppleAccountActionsProps {
  bound: boolean;
  canBind: boolean;
  /** There is another way to sign in to the account. */
  canUnbind: boolean;
  busy: boolean;
  onBind: () => void;
  onUnbind: () => Promise<boolean>;
}

/** What can be done about the Apple ID of the account. */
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
    // A finger has no other way to see the hint.
    else showToast(t('appleSignIn.keepLogin'), 'info');
  };
  const unbind = async () => {
    if (await onUnbind()) setAsking(false);
  };
  return (
    <>
      {!bound && canBind && (
        <AppleSignInButton size="sm" onClick={onceClicked(onBind)} busy={busy} />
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
