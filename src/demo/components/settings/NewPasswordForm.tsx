import { type ComponentProps, useId, useState } from 'react';
import { PasswordField } from '#ui/form/PasswordField.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { PreviewForm } from './PreviewForm.tsx';

function NewPassword({
  label,
  ...field
}: ComponentProps<typeof PasswordField> & { label: string }) {
  const id = useId();
  return (
    <div className="grid gap-1.5">
      <label className="vl-label" htmlFor={id}>
        {label}
      </label>
      <PasswordField {...field} id={id} minLength={8} required autoComplete="new-password" />
    </div>
  );
}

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
      <NewPassword
        label="新密码"
        placeholder="至少 8 位"
        data-autofocus
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      <NewPassword
        label="确认新密码"
        placeholder="再次输入新密码"
        value={repeated}
        onChange={(event) => setRepeated(event.target.value)}
      />
    </PreviewForm>
  );
}
