/*
 * Shows the form for a new or an existing appointment. `useSharedForm` holds the draft, which
 * begins with the event and its etag; the fields write to it through `change`, and the refused
 * fields are worked out again from it in each render. On submit, control goes through
 * `unsavedText.submit` and `submit` to `saveForm`, which either focuses a refused field or hands
 * the draft to `onSave`. The start and end go through `useStartAndEnd`, whose callback writes both
 * in one change.
 */
import { useEffect, useRef, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { bringIntoView } from '#ui/geometry/bringIntoView.ts';
import { StillWhileSaving } from '#ui/saving/StillWhileSaving.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { ScheduleEvent } from '../schedule.ts';
import { DateTimeField } from './DateTimeField.tsx';
import { ReminderFields } from './ReminderFields.tsx';
import { refusedFields, scheduleDraft, type SubmittedSchedule } from './scheduleDraft.ts';
import { useStartAndEnd } from './useStartAndEnd.ts';

/**
 * Filled in when a day is chosen before a time. The end field uses it only while the start has no
 * time.
 */
const usualTime = '09:00';

interface ScheduleEditorProps {
  /** The current version of the appointment. Undefined for a new one. */
  event?: ScheduleEvent;
  /** Saves the appointment. Throws if that fails. */
  onSave: (submitted: SubmittedSchedule) => Promise<void>;
  onCancel: () => void;
}

export function ScheduleEditor({ event, onSave, onCancel }: ScheduleEditorProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const {
    form: draft,
    stored,
    isChanged,
    change,
    submit,
  } = useSharedForm(scheduleDraft(event), event?.etag, ['title', 'location', 'notes']);
  // Kept in state so that each attempt to save from this form passes the same id to `onSave`, also
  // after a failure.
  const [formId] = useState(randomUuid);
  // Only the typed texts are joined here, not the times or reminders. Empty ones are left out, so
  // a title and notes without a location give two parts with one line break between them.
  const words = [draft.title, draft.location, draft.notes].filter(Boolean).join('\n');
  const unsavedText = useUnsavedText(words, { isChanged });

  const [isSubmitted, setSubmitted] = useState(false);
  const refused = refusedFields(draft, event);
  // Until the first attempt to save, only an end that conflicts with the start is reported, so a
  // new form doesn't open with errors at its empty fields. After that, each refused field shows
  // its reason.
  function errorOf(name: string): string | undefined {
    const reason = refused.get(name);
    return reason && (isSubmitted || reason === 'schedule.endAfterStart') ? t(reason) : undefined;
  }
  // "2026-03-05T09:00" gives "09:00", which the end field then offers as its usual time. An empty
  // start gives undefined and a day without a time gives an empty text. In both cases the end gets
  // no `from`.
  const [, startTime] = draft.start_at.split('T');
  const { startField, changeEnd } = useStartAndEnd(
    [draft.start_at, draft.end_at],
    (start_at, end_at) => change({ start_at, end_at }),
  );
  const place = useRef<HTMLDivElement>(null);
  // In a low window, "Save" may be below the edge.
  useEffect(() => bringIntoView(place.current), []);
  // Returns false without calling `onSave` while a field is refused.
  async function saveForm(): Promise<boolean> {
    setSubmitted(true);
    // Each name from `refusedFields` must match the `name` of a control in this form, because the
    // lookup below relies on finding one.
    const [first] = refused.keys();
    if (first !== undefined) {
      place.current!.querySelector<HTMLElement>(`[name="${first}"]`)!.focus();
      return false;
    }
    // The two times are treated as a pair: if only one was edited, both come from the draft, so an
    // edited time is never combined with a recalculated one.
    const isMoved = draft.start_at !== stored.start_at || draft.end_at !== stored.end_at;
    // The time zone of the device may have changed since the form was opened, so calculate the unchanged local times
    // again.
    const { start_at, end_at } = isMoved ? draft : scheduleDraft(event);
    // The times come after the spread, so they replace those of the draft.
    return save(
      () => onSave({ draft: { ...draft, start_at, end_at }, formId }),
      (failure) => changeFailure(failure, t('common.saveFailed')),
    );
  }
  // The unsaved text is handled before `onCancel`, since the parent may remove the form there.
  function cancel(): void {
    unsavedText.cancel();
    onCancel();
  }

  return (
    <Form
      aria-label={t(event ? 'common.edit' : 'schedule.new')}
      tabIndex={-1}
      className="vl-card scroll-mt-4 p-4 outline-none sm:p-5"
      onSubmit={() => unsavedText.submit(() => submit(saveForm))}
    >
      <StillWhileSaving saving={saving}>
        <div ref={place} className="grid scroll-my-6 gap-4">
          <TextField
            name="title"
            autoFocus
            label={t('schedule.name')}
            value={draft.title}
            error={errorOf('title')}
            onChange={({ target }) => change({ title: target.value })}
          />
          <div className="grid gap-4 sm:grid-cols-2">
            <DateTimeField
              name="start_at"
              label={t('schedule.start')}
              value={draft.start_at}
              error={errorOf('start_at')}
              usualTime={usualTime}
              {...startField}
            />
            <DateTimeField
              clearable
              name="end_at"
              label={t('schedule.end')}
              value={draft.end_at}
              error={errorOf('end_at')}
              usualTime={startTime || usualTime}
              from={startTime ? draft.start_at : undefined}
              onChange={changeEnd}
            />
          </div>
          <TextField
            name="location"
            label={t('schedule.location')}
            value={draft.location}
            onChange={({ target }) => change({ location: target.value })}
          />
          <ReminderFields
            reminders={draft.reminders}
            errorOf={errorOf}
            onChange={(reminders) => change({ reminders })}
          />
          <TextArea
            name="notes"
            rows={3}
            label={t('schedule.notes')}
            value={draft.notes}
            onChange={({ target }) => change({ notes: target.value })}
          />
          <SheetActions busy={saving} onCancel={cancel} />
        </div>
      </StillWhileSaving>
    </Form>
  );
}
