/*
 * Connects the stored draft of one mode to `CaptureForm` and decides how the form is framed. Edits
 * go from the form to `changeDraft`, and a submission runs inside `submitDraft`, so the store
 * knows which draft is being saved. The same fields appear either in a page section or in a sheet.
 */
import { useState } from 'react';
import type { DictationStatus } from '#features/dictation/session.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { FileTextIcon, LinkIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { useCaptureDrafts } from './captureDrafts.ts';
import { CaptureForm, type CaptureFormProps } from './CaptureForm.tsx';
import type { SheetMode } from './composeModes.ts';
import type { SubmitCompose } from './submission.ts';

interface ModeGlyphProps {
  size?: number;
}

/** The icon for a text with files. */
const MultimodalModeGlyph = ({ size = 18 }: ModeGlyphProps) => (
  <FileTextIcon size={size} aria-hidden />
);

const LinkModeGlyph = ({ size = 18 }: ModeGlyphProps) => <LinkIcon size={size} aria-hidden />;

/**
 * The omitted props are the ones this component supplies itself. `busy` stays, because the
 * caller's own state is combined with that of the draft.
 */
interface CaptureComposerProps extends Omit<
  CaptureFormProps,
  'onDictation' | 'isDictating' | 'draft' | 'change' | 'onSubmit'
> {
  onSubmit: SubmitCompose;
  /**
   * Has an effect only together with `onClose`. The section is shown regardless.
   */
  open?: boolean;
  /** Set when the form is shown in a sheet that the user can close. */
  onClose?: () => void;
}

/**
 * Indexed by the mode, so a new mode needs an entry here.
 */
const looks = {
  multimodal: { title: 'record.multimodalTitle', kind: 'file', Glyph: MultimodalModeGlyph },
  link: { title: 'record.linkMode', kind: 'link', Glyph: LinkModeGlyph },
} as const;

/**
 * On narrow screens both modes open at the bottom. On wide ones a link is centred, and a text with
 * files is at the right.
 */
function placementOf(mode: SheetMode, isWide: boolean) {
  if (!isWide) return 'bottom';
  return mode === 'link' ? 'center' : 'right';
}

/** Renders the form for a link, or for a text with files. The draft is kept until it has been saved. */
export function CaptureComposer({ open = true, onClose, onSubmit, ...form }: CaptureComposerProps) {
  const { t } = useTranslation();
  const isWide = useTabletOrWider();
  // Kept here rather than in the form, because closing the sheet depends on it too.
  const [dictation, setDictation] = useState<DictationStatus>('idle');
  const isDictating = dictation !== 'idle';
  const { mode } = form;
  const draft = useCaptureDrafts((drafts) => drafts[mode]);
  // The saving flag belongs to the stored draft, so the form is also locked if it's mounted again
  // during a save.
  const busy = form.busy || draft.isSaving === true;
  const { changeDraft, submitDraft } = useCaptureDrafts.getState();
  const { title, kind, Glyph } = looks[mode];
  const fields = (
    <CaptureForm
      {...form}
      busy={busy}
      draft={draft}
      change={(part) => changeDraft(mode, part)}
      onSubmit={(submission) => submitDraft(mode, () => onSubmit(submission))}
      isDictating={isDictating}
      onDictation={setDictation}
    />
  );

  if (!onClose) {
    return (
      <section className="grid gap-4">
        <h2 className="flex items-center gap-2 font-semibold">
          <SkinSlot name="icon.momentType" kind={kind} size={18} fallback={<Glyph />} />
          {t(title)}
        </h2>
        {fields}
      </section>
    );
  }
  return (
    <FloatingSheet
      open={open}
      onClose={() => {
        // Ignore attempts to close while content is being saved or dictated, because closing would
        // hide the form in the middle of that work.
        if (!busy && !isDictating) onClose();
      }}
      closeOnBackdrop={mode === 'link'}
      title={t(title)}
      placement={placementOf(mode, isWide)}
      width={isWide ? 480 : '100%'}
      className={isWide ? 'vl-capture-dialog' : 'vl-capture-drawer'}
    >
      {fields}
    </FloatingSheet>
  );
}
