import {
  type ComponentProps,
  useCallback,
  useEffect,
  useEffectEvent,
  useReducer,
  useRef,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { FollowSubmission } from '#ui/form/followSubmission.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { ChangedForms } from './formChanges.ts';
import { StillWhileSaving } from './StillWhileSaving.tsx';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { useOfferedWords } from './useOfferedWords.ts';
import { useTypedWords } from './useTypedWords.ts';

interface EditorSheetProps extends Omit<
  ComponentProps<typeof FloatingSheet>,
  'closeOnBackdrop' | 'material'
> {
  /** Kind of the edited text, which is stored together with unsaved text. */
  kind: string;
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
  kind,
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
  const { follow } = useOfferedWords(kind, open ? words : '');
  const keepWords = useUnsavedTextToast();
  const submission = useRef<Promise<boolean>>(undefined);
  const isPartLeft = useRef(false);
  const offerWords = useEffectEvent(async () => {
    const isUnasked = isLeft || isPartLeft.current;
    isPartLeft.current = false;
    if (isUnasked && words && !(await submission.current)) keepWords(words);
  });
  useEffect(() => {
    if (open) return;
    void offerWords();
    forget();
  }, [open, forget]);
  const followForm = useCallback(
    async (saved: Promise<boolean>, form?: HTMLFormElement) => {
      submission.current = saved;
      const isSaved = await follow(saved);
      submission.current = undefined;
      if (isSaved) forget(form);
    },
    [follow, forget],
  );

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

  function leave(): void {
    if (saving) return;
    isPartLeft.current = true;
    onClose();
  }

  return (
    <>
      <FloatingSheet
        {...sheet}
        open={open}
        onClose={() => void close()}
        onLeave={leave}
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
