import {
  Activity,
  type ComponentProps,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { layers } from '#ui/environment/focusOn.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { EnclosingSheet } from '#ui/form/enclosingSheet.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useClosingWithPart } from '#ui/sheet/shownPart.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useOpenings } from '#ui/sheet/useOpenings.ts';
import { StillWhileSaving } from './StillWhileSaving.tsx';
import { useSavingToast } from './useSavingToast.ts';
import { useTypedText } from './useTypedText.ts';
import { useUnsavedText } from './useUnsavedText.ts';

interface EditorSheetProps extends Omit<
  ComponentProps<typeof FloatingSheet>,
  'closeOnBackdrop' | 'material'
> {
  /** While this is set, the form can't be edited, and the sheet is hidden or stays open. */
  saving: boolean;
  /**
   * Hides the sheet during a save, so that the user can go on at once, for example with the next form. If the save fails,
   * the sheet comes back as it was. If the user is writing elsewhere by then, a toast offers the text of the form instead.
   *
   * Use `useEdited` for the sheet's `key`, `open` and `onClose`. Its fields must be in a `Form`, whose `onSubmit` calls
   * `onClose` after a successful save.
   */
  hidesWhileSaving?: boolean;
  /**
   * Set when the sheet closes without asking about unsaved text, for example by the browser's back button, or because
   * the edited item has been deleted. The unsaved text is then offered to the user.
   */
  offersUnsaved?: boolean;
}

/** Whether a sheet that appears now would interrupt the user. */
function isUserElsewhere(): boolean {
  const { activeElement } = document;
  // After a save that has failed at once, the focus is still in the hidden sheet.
  if (activeElement?.getClientRects().length === 0) return false;
  return isTextInput(activeElement) || Boolean(activeElement?.closest(layers));
}

/**
 * A sheet with a form, which starts afresh at each opening. Asks before changes are discarded, and offers unsaved text
 * to a user who leaves the page.
 */
export function EditorSheet({
  open,
  saving,
  hidesWhileSaving = false,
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
  const showSaving = useSavingToast();
  const enclosingSheet = useMemo(
    () => ({
      async submit(save: () => Promise<boolean>, form?: HTMLFormElement) {
        const isSaved = submit(save);
        if (hidesWhileSaving) showSaving(isSaved);
        if (await isSaved) forget(form);
      },
      countChangedForms,
    }),
    [submit, forget, hidesWhileSaving, showSaving],
  );

  const [wasHidden, setHidden] = useState(false);
  // Decide this while rendering. After an effect, the sheet would already have taken the focus.
  const isHidden = (hidesWhileSaving && saving) || (wasHidden && (!open || isUserElsewhere()));
  if (isHidden !== wasHidden) setHidden(isHidden);
  /** The field or button from which the user has saved. It gets the focus back if the sheet comes back. */
  const lastFocused = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    if (isHidden) lastFocused.current = document.activeElement as HTMLElement;
    else lastFocused.current?.focus({ preventScroll: true });
  }, [isHidden]);

  const end = useEffectEvent(() => {
    if (offersUnsaved || saving) void leave();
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
    if (saving && !isHidden) return;
    void leave();
    forget();
    onClose();
  }
  // A visible `FloatingSheet` calls `onLeave` itself.
  useClosingWithPart(open && isHidden, leavePart);

  const leaveHidden = useEffectEvent(leavePart);
  const isUnwanted = open && isHidden && !saving;
  useEffect(() => {
    if (isUnwanted) leaveHidden();
  }, [isUnwanted]);

  return (
    <>
      {(open || !isHidden) && (
        <Activity mode={isHidden ? 'hidden' : 'visible'}>
          <FloatingSheet
            {...sheet}
            open={open}
            onClose={() => void close()}
            onLeave={leavePart}
            // A click outside the sheet must not discard changes.
            closeOnBackdrop={!isChanged}
          >
            <div key={openings} className="contents" {...handlers}>
              <EnclosingSheet value={enclosingSheet}>
                <StillWhileSaving saving={saving}>{children}</StillWhileSaving>
              </EnclosingSheet>
            </div>
          </FloatingSheet>
        </Activity>
      )}
      {question}
    </>
  );
}
