import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  getUserDisplayName,
  isDisplayNameTooLong,
  MAX_DISPLAY_NAME_LENGTH,
  withDisplayName,
} from '#features/account/session/displayName.ts';
import { Button } from '#ui/base/Button.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Changes the name that others see. What was typed stays until it is saved or cancelled. */
export function NicknameSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const showToast = useToast();
  const reportFailure = useErrorToast();
  const user = useAuthStore((session) => session.user);
  const [typed, setTyped] = useState<string>();
  const [saving, setSaving] = useState(false);
  const shownName = getUserDisplayName(user);
  const name = (typed ?? shownName).trim();

  const leave = () => {
    setTyped(undefined);
    onClose();
  };

  async function save(): Promise<void> {
    if (saving) return;
    if (isDisplayNameTooLong(name)) {
      showToast(t('common.userNameTooLong', { max: MAX_DISPLAY_NAME_LENGTH }), 'error');
      return;
    }
    if (!user || name === '' || name === shownName) {
      leave();
      return;
    }
    setSaving(true);
    try {
      await useAuthStore.getState().updateMe({ declared_profile: withDisplayName(user, name) });
      leave();
      showToast(t('common.saved'), 'success');
    } catch (failure) {
      reportFailure(failure, undefined, { message: t('common.saveFailed') });
    } finally {
      setSaving(false);
    }
  }

  return (
    <FloatingSheet
      open={open}
      onClose={() => {
        if (saving) return;
        setTyped(typed || undefined);
        onClose();
      }}
      title={t('settings.editNickname')}
      className="vl-sheet--fit"
    >
      <form
        className="grid gap-4"
        onSubmit={(event) => {
          event.preventDefault();
          void save();
        }}
      >
        <TextField
          label={t('settings.nickname')}
          autoComplete="nickname"
          data-autofocus
          maxLength={MAX_DISPLAY_NAME_LENGTH}
          disabled={saving}
          value={typed ?? shownName}
          onChange={(event) => setTyped(event.target.value)}
        />
        <SheetActions busy={saving} onCancel={leave}>
          <Button type="submit" loading={saving} disabled={name === ''}>
            {t('common.save')}
          </Button>
        </SheetActions>
      </form>
    </FloatingSheet>
  );
}
