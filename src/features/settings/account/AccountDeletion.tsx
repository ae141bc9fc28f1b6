/*
 * Leads the user through deleting the account in one sheet whose content changes with the step.
 * The first button moves from the warning to the text field, submitting the right phrase moves on
 * to the last step, and only the button there calls the auth store. Closing resets both the step
 * and the typed text, so the sheet starts from the warning again.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';

/** Each step removes the element that had the focus, so focus an element of the next step. */
const focus = (next: HTMLElement | null) => next?.focus();

/**
 * The steps run in this order. The only way back is to close the sheet.
 */
type Step = 'warned' | 'typing' | 'last';

/** Deletes the account after three confirmations. For the second one, the user must type a phrase. */
export function AccountDeletion({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const [step, setStep] = useState<Step>('warned');
  // Kept after the typing step, because the last button compares it with the phrase once more.
  const [typed, setTyped] = useState('');
  const { saving: deleting, save } = useSaving();
  // The phrase is the translated title, so it follows the display language. The comparison is
  // exact: if the title were "Delete account", then "delete account" would not do.
  const phrase = t('settings.deleteAccount');

  // The parent keeps this component mounted and only switches open, so the state would otherwise
  // survive until the next opening.
  const close = () => {
    setStep('warned');
    setTyped('');
    onClose();
  };

  // While this runs, the sheet ignores attempts to dismiss it and Cancel is disabled.
  async function deleteAccount(): Promise<void> {
    await save(() => useAuthStore.getState().deleteMe());
    close();
  }

  // Cancel is keyed by the step, so it is mounted anew each time and its ref runs on arrival at
  // the last step. The focus then lands on Cancel and not on the button that deletes.
  return (
    <FloatingSheet
      open={open}
      onClose={() => !deleting && close()}
      title={step === 'last' ? t('settings.deleteAccountConfirm') : phrase}
      className="vl-sheet--fit"
    >
      <Form
        className="grid gap-4"
        onSubmit={async () => {
          // Compared here as well as on the button, so the step depends on the phrase itself and
          // not only on a disabled button.
          if (typed === phrase) setStep('last');
          return false;
        }}
      >
        <p className="text-muted">{t('settings.deleteAccountDescription')}</p>
        {step === 'warned' && <p>{t('settings.deleteAccountWarning')}</p>}
        {step === 'warned' && getLocalRecordingStore()?.deleteAllOf && (
          <p>{t('timeline.deleteFolderCopies')}</p>
        )}
        {step === 'typing' && (
          <TextField
            label={t('settings.deleteAccountType', { phrase })}
            autoComplete="off"
            spellCheck={false}
            ref={focus}
            value={typed}
            onChange={(event) => setTyped(event.target.value)}
          />
        )}
        {step === 'last' && <p className="text-danger">{t('settings.deleteAccountFinal')}</p>}
        <div className="flex flex-wrap justify-end gap-2">
          <Button
            key={step}
            ref={step === 'last' ? focus : undefined}
            variant="secondary"
            data-autofocus
            disabled={deleting}
            onClick={close}
          >
            {t('common.cancel')}
          </Button>
          {step === 'warned' && (
            <Button variant="danger" onClick={() => setStep('typing')}>
              {t('settings.deleteAccountUnderstand')}
            </Button>
          )}
          {step === 'typing' && (
            <Button variant="danger" type="submit" disabled={typed !== phrase}>
              {t('settings.deleteAccountContinue')}
            </Button>
          )}
          {step === 'last' && (
            <Button
              variant="danger"
              loading={deleting}
              disabled={typed !== phrase}
              onClick={deleteAccount}
            >
              {phrase}
            </Button>
          )}
        </div>
      </Form>
    </FloatingSheet>
  );
}
