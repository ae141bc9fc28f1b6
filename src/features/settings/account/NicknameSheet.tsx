/*
 * Edits the user's display name in a sheet. The typed text is held apart from the stored name
 * until it is saved. Submitting passes through the unsaved-text hook into saveName, which checks
 * the name, has rename send it with a freshly loaded profile, and closes the sheet on success.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { accountApi } from '#features/account/api.ts';
import { DisplayNameField } from '#features/account/DisplayNameField.tsx';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  getUserDisplayName,
  isDisplayNameTooLong,
  MAX_DISPLAY_NAME_LENGTH,
  withDisplayName,
} from '#features/account/user/displayName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Changes the user's name. The request contains the whole profile, so the newest profile is loaded first: another
 * device may have changed it.
 */
async function rename(name: string): Promise<void> {
  // Taken before the first await. If the session changes while the profile loads, the rename stops
  // here, so the profile of one account is not written to another.
  const isSameSession = sessionGuard();
  const user = await accountApi.getMe();
  if (!isSameSession()) throw sessionChanged();
  await useAuthStore.getState().updateMe({ declared_profile: withDisplayName(user, name) });
}

/**
 * Lets the user change the name that others see. If the user closes the sheet without saving or cancelling, the typed
 * text is kept.
 */
export function NicknameSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const showToast = useToast();
  const user = useAuthStore((session) => session.user);
  // Undefined means untouched, and the field shows the stored name. An empty string is different:
  // a field the user has cleared stays empty while they type.
  const [typed, setTyped] = useState<string>();
  const { saving, save } = useSaving();
  const [refused, setRefused] = useState<ServerFieldError>();
  const shownName = getUserDisplayName(user);
  // The normalized name is what gets compared, checked and saved. The field itself shows the raw
  // text, so typing is not altered.
  const name = normalizeName(typed ?? shownName);
  const unsavedText = useUnsavedText(name === shownName ? '' : name, { asksToStay: open });

  // Used by Cancel and after a save. Unlike closing the sheet, it discards the typed text.
  const leave = () => {
    unsavedText.cancel();
    setTyped(undefined);
    onClose();
  };

  async function saveName(): Promise<boolean> {
    // The reason is shown at the field, which is matched by the name "nickname", and in a toast.
    if (isDisplayNameTooLong(name)) {
      const reason = t('common.userNameTooLong', { max: MAX_DISPLAY_NAME_LENGTH });
      setRefused({ name: 'nickname', reason });
      showToast(reason, 'error');
      return false;
    }
    // There is nothing to send, so the sheet closes as if saved, without a request or a toast.
    if (!user || name === '' || name === shownName) {
      leave();
      return true;
    }
    const saved = await save(() => rename(name), t('common.saveFailed'));
    // After a failure the sheet stays open with the text in place for another try.
    if (!saved) return false;
    leave();
    showToast(t('common.saved'), 'success');
    return true;
  }

  return (
    <FloatingSheet
      open={open}
      onClose={() => {
        if (saving) return;
        // A cleared field is not kept: the empty string becomes undefined, and the stored name
        // shows on reopening.
        setTyped(typed || undefined);
        onClose();
      }}
      title={t('settings.editNickname')}
      className="vl-sheet--fit"
    >
      <Form className="grid gap-4" refused={refused} onSubmit={() => unsavedText.submit(saveName)}>
        <DisplayNameField
          label={t('settings.nickname')}
          name="nickname"
          data-autofocus
          disabled={saving}
          value={typed ?? shownName}
          onChange={(event) => setTyped(event.target.value)}
        />
        <SheetActions busy={saving} disabled={name === ''} onCancel={leave} />
      </Form>
    </FloatingSheet>
  );
}
