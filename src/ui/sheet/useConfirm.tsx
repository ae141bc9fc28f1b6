import { useCallback, useEffect, useRef, useState, type ReactElement, type ReactNode } from 'react';
import { focusOnceFree, focusReturnTarget } from '#ui/environment/focusReturn.ts';
import { ConfirmDialog } from './ConfirmDialog.tsx';

export interface ConfirmOptions {
  title: string;
  description?: ReactNode;
  confirmLabel?: string;
  danger?: boolean;
  /** Runs when the user confirms. If the action fails, the question stays open, and the caller reports the error. */
  action?: () => Promise<unknown>;
}

export type Confirm = (options: ConfirmOptions) => Promise<boolean>;

interface Question extends ConfirmOptions {
  number: number;
  open: boolean;
  settle: (answer: boolean) => void;
}

/**
 * Returns a function that asks a yes-or-no question, the dialog for the component to render, and a function that
 * declines an open question.
 */
export function useConfirm(): [confirm: Confirm, dialog: ReactElement, cancel: () => void] {
  const [question, setQuestion] = useState<Question>();
  const pending = useRef<(answer: boolean) => void>(undefined);
  const stopFocusReturn = useRef(() => {});
  const cancel = useCallback(() => pending.current?.(false), []);
  useEffect(
    () => () => {
      cancel();
      stopFocusReturn.current();
    },
    [cancel],
  );

  const confirm = useCallback<Confirm>(
    (options) => {
      // Only one question can be open, so decline an earlier one.
      cancel();
      const returnFocus = focusReturnTarget();
      return new Promise((resolve) => {
        const answerAndClose = (answer: boolean) => {
          if (pending.current !== answerAndClose) return;
          pending.current = undefined;
          resolve(answer);
          setQuestion((current) => current && { ...current, open: false });
          stopFocusReturn.current();
          stopFocusReturn.current = focusOnceFree(returnFocus);
        };
        pending.current = answerAndClose;
        setQuestion((current) => ({
          ...options,
          number: (current?.number ?? 0) + 1,
          open: true,
          settle: answerAndClose,
        }));
      });
    },
    [cancel],
  );

  const dialog = (
    <ConfirmDialog
      key={question?.number}
      open={question?.open ?? false}
      title={question?.title ?? ''}
      description={question?.description}
      confirmLabel={question?.confirmLabel}
      danger={question?.danger}
      onConfirm={() => {
        if (!question?.action) return question?.settle(true);
        return question.action().then(() => question.settle(true));
      }}
      onCancel={() => question?.settle(false)}
    />
  );
  return [confirm, dialog, cancel];
}
