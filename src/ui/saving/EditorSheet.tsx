import { type ComponentProps, useCallback, useEffect, useEffectEvent, useReducer } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { FollowSubmission } from '#ui/form/followSubmission.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { ChangedForms } from './formChanges.ts';
import { StillWhileSaving } from './StillWhileSaving.tsx';
import { useOfferedWords } from './useOfferedWords.ts';
import { useTypedWords } from './useTypedWords.ts';

interface EditorSheetProps extends Omit<
  ComponentProps<typeof FloatingSheet>,
  'closeOnBackdrop' | 'material'
> {
  /** While this is set, the sheet stays open and its form can't be edited. */
  saving: boolean;
  /**
   * Set when the sheet closes although the user hasn't closed it, for example because the edited item has been deleted.
   * The unsaved text is then offered to the user.
   */
  isLeft?: boolean;
}

/** A sheet with a form. Asks before changes are discarded, and offers unsaved text to a user who leaves the page. */
export function EditorSheet({
  open,
  saving,
  isLeft = false,
  onClose,
  children,
  ...sheet
}: EditorSheetProps) {
  const { t } = useTranslation();
  const [confirm, question] = useConfirm();
  const { words, forget, handlers } = useTypedWords();
  const [changedForms, countChanged] = useReducer((count: number, more: number) => count + more, 0);
  const isChanged = words !== '' || changedForms > 0;
  const { follow, leave } = useOfferedWords(words);
  const followForm = useCallback(
    async (saved: Promise<boolean>, form?: HTMLFormElement) => {
      if (await follow(saved)) forget(form);
    },
    [follow, forget],
  );

  const end = useEffectEvent(() => {
    if (isLeft) void leave();
    forget();
  });
  useEffect(() => {
    if (!open) end();
  }, [open]);

  async function close(): Promise<void> {
    if (saving) return;
    const isSure =
      !isChanged ||
      (await confirm({
        title: t('common.discardTitle'),
        description: t('common.discardHint'),
        confirmLabel: t('common.discard'),
        danger: true,
      }));
    if (isSure) onClose();
  }

  /** Closes the sheet after the user has left the part of the page to which it belongs. */
  function leavePart(): void {
    if (saving) return;
    void leave();
    forget();
    onClose();
  }

  return (
    <>
      <FloatingSheet
        {...sheet}
        open={open}
        onClose={() => void close()}
        onLeave={leavePart}
        // A click outside the sheet must not discard changes.
        closeOnBackdrop={!isChanged}
      >
        {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it hears of the fields */}
        <div className="contents" {...handlers}>
          <FollowSubmission value={followForm}>
            <ChangedForms value={countChanged}>
              <StillWhileSaving saving={saving}>{children}</StillWhileSaving>
            </ChangedForms>
          </FollowSubmission>
        </div>
      </FloatingSheet>
      {question}
    </>
  );
}
