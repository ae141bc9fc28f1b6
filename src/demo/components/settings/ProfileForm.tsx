/*
 * Edits a draft of the name, hands it back trimmed on save, then closes and confirms with a toast.
 */
import { useState } from 'react';
import { TextField } from '#ui/form/TextField.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { PreviewForm } from './PreviewForm.tsx';

interface ProfileFormProps {
  name: string;
  onRename: (name: string) => void;
  onClose: () => void;
}

export function ProfileForm({ name, onRename, onClose }: ProfileFormProps) {
  const showToast = useToast();
  // A later change of the name prop doesn't reset this draft.
  const [nickname, setNickname] = useState(name);

  function save(): void {
    // In HTML, a required field accepts spaces alone, so they are refused here. " Ann " passes and
    // reaches onRename as "Ann".
    if (!nickname.trim()) {
      showToast('请填写昵称', 'error');
      return;
    }
    onRename(nickname.trim());
    onClose();
    showToast('演示资料已保存', 'success');
  }

  return (
    <PreviewForm submitLabel="保存" onSubmit={save} onCancel={onClose}>
      <TextField
        label="昵称"
        maxLength={40}
        required
        autoComplete="off"
        data-autofocus
        value={nickname}
        onChange={(event) => setNickname(event.target.value)}
      />
    </PreviewForm>
  );
}
