/*
 * Holds two entries in local state and compares them on submit. A mismatch shows an error and
 * leaves the form open; a match closes it and shows a success message, without handing the
 * password to either callback.
 */
import { useState } from 'react';
import { PasswordInput } from '#features/account/signin/PasswordInput.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { PreviewForm } from './PreviewForm.tsx';

/**
 * Spread into both fields ahead of their own props, so the shared demands stand in one place while
 * labels and placeholders differ.
 */
const newPassword = { minLength: 8, required: true, autoComplete: 'new-password' };

/** Compares two passwords, and forgets both. */
export function NewPasswordForm({ onClose }: { onClose: () => void }) {
  const showToast = useToast();
  const [password, setPassword] = useState('');
  const [repeated, setRepeated] = useState('');

  function save(): void {
    if (password !== repeated) {
      showToast('两次输入的密码不一致', 'error');
      return;
    }
    onClose();
    showToast('密码修改演示已完成，真实密码未变更', 'success');
  }

  return (
    <PreviewForm submitLabel="保存" onSubmit={save} onCancel={onClose}>
      <PasswordInput
        {...newPassword}
        label="新密码"
        placeholder="至少 8 位"
        data-autofocus
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      <PasswordInput
        {...newPassword}
        label="确认新密码"
        placeholder="再次输入新密码"
        value={repeated}
        onChange={(event) => setRepeated(event.target.value)}
      />
    </PreviewForm>
  );
}
