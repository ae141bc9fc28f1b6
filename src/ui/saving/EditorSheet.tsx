import { type ComponentProps, useEffect, useEffectEvent, useMemo, useReducer } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { EnclosingSheet } from '#ui/form/enclosingSheet.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useOpenings } from '#ui/sheet/useOpenings.ts';
import { StillWhileSaving } from './StillWhileSaving.tsx';
import { useTypedText } from './useTypedText.ts';
import { useUnsavedText } from './useUnsavedText.ts';

interface EditorSheetProps extends Omit<
  ComponentProps<typeof FloatingSheet>,
  'closeOnBackdrop' | 'material'
> {
  /** While this is set, the sheet stays open and its form can't be edited. */
  saving: boolean;
  /**
   * Set when the sheet closes without asking about unsaved text, for example by the browser's back button, or because
   * the edited item has been deleted. The unsaved text is then offered to the user.
   */
  offersUnsaved?: boolean;
}

/**
 * A sheet with a form, which starts afresh at each opening. Asks before changes are discarded, and offers unsaved text
 * to a user who leaves the page.
 */
export function EditorSheet({
  open,
  saving,
  offersUnsaved = false,
  onClose,
  children,
  ...sheet
}: EditorSheetProps) {
  const { t } = useTranslation();
  const [confirm, question] = useConfirm();
  const openings = useOpenings(open);
  const { text, forget, handlers } = useTypedText();
  const [changedForms, countChangedForms] = useReducer(
    (count: number, more: number) => count + more,
    0,
  );
  const isChanged = text !== '' || changedForms > 0;
  const { submit, leave } = useUnsavedText(text);
  const enclosingSheet = useMemo(
    () => ({
      async submit(save: () => Promise<boolean>, form?: HTMLFormElement) {
        if (await submit(save)) forget(form);
      },
      countChangedForms,
    }),
    [submit, forget],
  );

  const end = useEffectEvent(() => {
    if (offersUnsaved) void leave();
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
        <div key={openings} className="contents" {...handlers}>
          <EnclosingSheet value={enclosingSheet}>
            <StillWhileSaving saving={saving}>{children}</StillWhileSaving>
          </EnclosingSheet>
        </div>
      </FloatingSheet>
      {question}
    </>
  );
}
