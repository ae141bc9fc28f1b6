/*
 * Leads through three warnings with a single form, the last of which asks for a typed phrase.
 * Submitting calls confirm, which raises the step until the last one, then closes the form and
 * shows a toast.
 */
import { useState } from 'react';
import { TextField } from '#ui/form/TextField.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { PreviewForm } from './PreviewForm.tsx';

const phrase = '注销账号';

/** One for each step. */
const warnings = [
  '注销后将无法继续使用此账号，请先确认需要保留的资料。',
  '请确认你已了解注销影响，并保存需要的内容。',
  `输入“${phrase}”以完成确认。`,
];

export function DeletionForm({ onClose }: { onClose: () => void }) {
  const showToast = useToast();
  const [step, setStep] = useState(0);
  const [typed, setTyped] = useState('');
  const isLast = step === warnings.length - 1;

  // Steps 0 and 1 only move on. Step 2 relies on the disabled button to hold it back until the
  // typed text equals the phrase, without any trimming.
  function confirm(): void {
    if (!isLast) {
      setStep(step + 1);
      return;
    }
    onClose();
    showToast('注销流程演示结束，真实账号未受影响', 'success');
  }

  return (
    <PreviewForm
      submitLabel={isLast ? '确认注销（演示）' : '继续'}
      danger
      disabled={isLast && typed !== phrase}
      onSubmit={confirm}
      onCancel={onClose}
    >
      <p>{warnings[step]}</p>
      {isLast && (
        <TextField
          label="确认文字"
          autoComplete="off"
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
        />
      )}
      <p className="text-xs text-muted">这是流程预览，不会注销真实账号。</p>
    </PreviewForm>
  );
}
