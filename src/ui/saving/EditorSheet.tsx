import { type ComponentProps, useCallback, useEffect } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { FollowSubmission } from '#ui/form/followSubmission.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useOfferedWords } from './useOfferedWords.ts';
import { useTypedWords } from './useTypedWords.ts';

interface EditorSheetProps extends Omit<
  ComponentProps<typeof FloatingSheet>,
  'closeOnBackdrop' | 'material'
> {
  /** Of what is written. */
  kind: string;
  /** It stays open meanwhile. */
  saving: boolean;
}

/**
 * A window with a form. What was typed into it goes only when its user wants that, and is offered to whoever leaves the
 * page instead.
 */
export function EditorSheet({ kind, open, saving, onClose, children, ...sheet }: EditorSheetProps) {
  const { t } = useTranslation();
  const [confirm, question] = useConfirm();
  const { words, forget, handlers } = useTypedWords();
  const { follow } = useOfferedWords(kind, open ? words : '');
  useEffect(() => {
    if (!open) forget();
  }, [open, forget]);
  const followForm = useCallback(
    async (submission: Promise<boolean>, form?: HTMLFormElement) => {
      if (await follow(submission)) forget(form);
    },
    [follow, forget],
  );

  async function close(): Promise<void> {
    if (saving) return;
    const isSure =
      !words ||
      (await confirm({
        title: t('common.discardTitle'),
        description: t('common.discardHint'),
        confirmLabel: t('common.discard'),
        danger: true,
      }));
    if (isSure) onClose();
  }

  return (
    <>
      <FloatingSheet
        {...sheet}
        open={open}
        onClose={() => void close()}
        // A press beside the window must not cost what was typed.
        closeOnBackdrop={!words}
      >
        {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it hears of the fields */}
        <div className="contents" {...handlers}>
          <FollowSubmission value={followForm}>{children}</FollowSubmission>
        </div>
      </FloatingSheet>
      {question}
    </>
  );
}
