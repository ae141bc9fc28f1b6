/*
 * Shows a form for feedback in a sheet and sends it to the service. What the user has written
 * lives in the state of the dialog, outside the sheet, so it outlasts closing as long as the
 * dialog itself stays mounted. Submitting goes through `useUnsavedText` to `send`, which checks
 * the text, makes the request with `save` and then clears only what was sent. Text typed during
 * the request stays and keeps the sheet open.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { Button } from '#ui/base/Button.tsx';
import { useLatest } from '#ui/environment/useLatest.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { feedbackApi } from './api.ts';
import { feedbackCategories, feedbackWording } from './feedbackWording.ts';
import type { FeedbackCategory } from './records.ts';

/** Tells the user which data is sent with the feedback, and shows the trace id of the last failed request. */
function DiagnosticsNote() {
  const { t } = useTranslation();
  // The id is taken at the first render and then stays the same, even if another request fails
  // while the note is visible.
  const [traceId] = useState(lastTraceId);
  return (
    <div className="flex flex-wrap items-center gap-2 text-xs text-muted">
      <p>{t('feedback.diagnosticsNote')}</p>
      <TraceIdChip traceId={traceId} />
    </div>
  );
}

/**
 * The form before any input, and again after sending. `BUG` is the category selected at first.
 */
const blank = { category: 'BUG' as FeedbackCategory, content: '', contact: '' };

interface FeedbackDialogProps {
  open: boolean;
  onClose: () => void;
  /**
   * Whether the texts are about the user's own use of the application. Otherwise they suit visitors of a conference.
   */
  personal?: boolean;
}

/** Lets the user write to the makers of the application. Unsent text stays when the dialog is closed. */
export function FeedbackDialog({ open, onClose, personal = false }: FeedbackDialogProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [written, setWritten] = useState(blank);
  const { saving, save } = useSaving();
  // Set by an attempt to send without text. The error also requires empty content, so it
  // disappears with the first typed character.
  const [refused, setRefused] = useState(false);
  // Spaces and line breaks alone count as no text, both for the check in `send` and for the
  // warning about unsaved text.
  const content = written.content.trim();
  // The browser asks before leaving only while the sheet is open, although closed text is still
  // kept.
  const unsavedText = useUnsavedText(content, { asksToStay: open });
  const wording = feedbackWording[personal ? 'personal' : 'general'];
  // `send` continues after a request, when `written` is still the value from the render in which
  // it began. This gives it the present value.
  const latest = useLatest(written);
  const write = (change: Partial<typeof blank>) => setWritten({ ...written, ...change });

  async function send(): Promise<boolean> {
    setRefused(!content);
    if (!content) return false;
    const feedback = { category: written.category, content, contact: written.contact.trim() };
    const sent = await save(() => feedbackApi.submitFeedback(feedback), t('feedback.submitFailed'));
    // After a failure nothing is cleared, so the user can send the same text again.
    if (!sent) return false;
    showToast(t(wording.submitted), 'success');
    // Keep the text that the user has typed during the request.
    const { content: now } = latest.current;
    // With "Too quiet." sent and "Too quiet. It jumps." in the field now, the rest is " It
    // jumps.", and the next line removes the leading space. The comparison uses the untrimmed
    // text, as the field contained it. If the user has changed the sent part itself, the whole new
    // text stays.
    const rest = now.startsWith(written.content) ? now.slice(written.content.length) : now;
    // Category and contact go back to their defaults even when some text remains.
    setWritten({ ...blank, content: rest.trimStart() });
    if (!rest.trim()) onClose();
    // Reports that the request succeeded, even if newly typed text is still waiting to be sent.
    return true;
  }

  return (
    <FloatingSheet open={open} onClose={onClose} title={t(wording.title)}>
      <Form className="grid gap-4" onSubmit={() => unsavedText.submit(send)}>
        <fieldset>
          <legend className="vl-label mb-1.5">{t('feedback.category')}</legend>
          <div className="flex flex-wrap gap-2">
            {feedbackCategories.map((category) => (
              <Button
                key={category}
                variant={category === written.category ? 'primary' : 'outline'}
                size="sm"
                aria-pressed={category === written.category}
                onClick={() => write({ category })}
              >
                {t(wording.categories[category])}
              </Button>
            ))}
          </div>
        </fieldset>
        <TextArea
          label={t('feedback.content')}
          rows={5}
          data-limit={2000}
          placeholder={t(wording.contentPlaceholders[written.category])}
          data-autofocus
          error={refused && !content && <span role="alert">{t('feedback.emptyContent')}</span>}
          value={written.content}
          onChange={(event) => write({ content: event.target.value })}
        />
        <TextField
          label={t('feedback.contact')}
          maxLength={128}
          placeholder={t(wording.contactPlaceholder)}
          value={written.contact}
          onChange={(event) => write({ contact: event.target.value })}
        />
        <DiagnosticsNote />
        <Button type="submit" loading={saving} className="justify-self-end">
          {t('feedback.submit')}
        </Button>
      </Form>
    </FloatingSheet>
  );
}
