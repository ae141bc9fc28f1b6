/*
 * Wraps the given fields in a form with a cancel and a submit button, and adapts a plain callback
 * to the async submit handler passed to Form.
 */
import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';

interface PreviewFormProps {
  submitLabel: string;
  danger?: boolean;
  disabled?: boolean;
  onSubmit: () => void;
  onCancel: () => void;
  children: ReactNode;
}

/** Shows a form with its buttons, for the sheets of the account preview. */
export const PreviewForm = ({
  submitLabel,
  danger = false,
  disabled,
  onSubmit,
  onCancel,
  children,
}: PreviewFormProps) => (
  <Form
    lang="zh-CN"
    className="grid gap-4"
    onSubmit={async () => {
      // The callback returns nothing, so the handler gives the same answer for a refused entry as
      // for an accepted one. Closing is left to the callback.
      onSubmit();
      return false;
    }}
  >
    {children}
    <div className="flex justify-end gap-2">
      <Button variant="secondary" onClick={onCancel}>
        取消
      </Button>
      <Button type="submit" variant={danger ? 'danger' : 'primary'} disabled={disabled}>
        {submitLabel}
      </Button>
    </div>
  </Form>
);
