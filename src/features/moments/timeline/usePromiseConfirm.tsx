/*
 * Turns a dialog into a promise of yes or no. `confirm` stores the promise's resolver in a ref,
 * and both buttons and `cancel` go through `settle`, which answers it, clears it and closes the
 * dialog.
 */
import { useCallback, useEffect, useRef, useState, type ReactElement } from 'react';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';

interface Question {
  title: string;
  description?: string;
  confirmLabel?: string;
}

interface PromiseConfirm {
  confirm: (question: Question) => Promise<boolean>;
  /** Declines the open question. */
  cancel: () => void;
  dialog: ReactElement;
}

/** Asks before something is lost. The question can be taken back, unlike that of `useConfirm`. */
export function usePromiseConfirm(): PromiseConfirm {
  const [question, setQuestion] = useState<Question>();
  const [open, setOpen] = useState(false);
  const pending = useRef<(answer: boolean) => void>(undefined);
  const settle = useCallback((answer: boolean) => {
    pending.current?.(answer);
    pending.current = undefined;
    setOpen(false);
  }, []);
  const confirm = useCallback(
    (asked: Question) => {
      // Answers an earlier question with false first; otherwise its resolver would be overwritten
      // and its caller would wait forever.
      settle(false);
      setQuestion(asked);
      setOpen(true);
      return new Promise<boolean>((resolve) => {
        pending.current = resolve;
      });
    },
    [settle],
  );
  const cancel = useCallback(() => settle(false), [settle]);
  // The cleanup declines an open question on unmount, so that the awaiting caller still gets an
  // answer.
  useEffect(() => cancel, [cancel]);
  return {
    confirm,
    cancel,
    dialog: (
      <ConfirmDialog
        danger
        open={open}
        title={question?.title ?? ''}
        description={question?.description}
        confirmLabel={question?.confirmLabel}
        onConfirm={() => settle(true)}
        onCancel={cancel}
      />
    ),
  };
}
