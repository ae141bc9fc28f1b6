import { useMemo, useRef, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { ScheduleEvent } from '../schedule.ts';
import { DateTimeField } from './DateTimeField.tsx';
import { mergeReminders } from './reminderDrafts.ts';
import { ReminderFields } from './ReminderFields.tsx';
import { refusedFields, type ScheduleDraft, scheduleDraft } from './scheduleDraft.ts';

const usualTime = '09:00';

interface ScheduleEditorProps {
  /** As it is known now. Without one it makes a new one. */
  event?: ScheduleEvent;
  saving: boolean;
  /** Tells whether it is saved. */
  onSave: (draft: ScheduleDraft) => Promise<boolean>;
  onCancel: () => void;
}

/** The form of an appointment. */
export function ScheduleEditor({ event, saving, onSave, onCancel }: ScheduleEditorProps) {
  const { t } = useTranslation();
  const known = useMemo(() => scheduleDraft(event), [event]);
  /** What the user leaves as it is stays as others change it meanwhile. */
  const [changes, setChanges] = useState<Partial<ScheduleDraft>>({});
  /** The reminders that the user's were made of. */
  const [reminders, setReminders] = useState(known.reminders);
  const draft = { ...known, ...changes };
  if (changes.reminders && reminders !== known.reminders)
    draft.reminders = mergeReminders(reminders, changes.reminders, known.reminders);
  const change = (step: Partial<ScheduleDraft>) => setChanges({ ...changes, ...step });
  const { settle, onDevice, follow } = useUnsubmitted({
    place: { kind: 'appointment' },
    isChanged: Object.keys(changes).length > 0,
    // Who goes elsewhere has not asked for it, but may miss the words.
    save: async () => 'conflict',
    readValue: () => [draft.title, draft.location, draft.notes].filter(Boolean).join('\n'),
  });

  const [isSubmitted, setSubmitted] = useState(false);
  const refused = refusedFields(draft, event);
  function errorOf(name: string): string | undefined {
    const reason = refused.get(name);
    return reason && (isSubmitted || name === 'end_at') ? t(reason) : undefined;
  }
  const [, startTime] = draft.start_at.split('T');
  const place = useRef<HTMLDivElement>(null);
  async function submit(): Promise<boolean> {
    setSubmitted(true);
    const [first] = refused.keys();
    if (first !== undefined) {
      place.current!.querySelector<HTMLElement>(`[name="${first}"]`)!.focus();
      return false;
    }
    if ('start_at' in changes || 'end_at' in changes) return onSave(draft);
    // A device that has gone to another time zone since the form opened writes the same times otherwise.
    const { start_at, end_at } = scheduleDraft(event);
    return onSave({ ...draft, start_at, end_at });
  }
  function cancel(): void {
    settle(true);
    onDevice.remove();
    onCancel();
  }

  return (
    <Form
      aria-label={t(event ? 'common.edit' : 'schedule.new')}
      className="vl-card scroll-mt-4 p-4 sm:p-5"
      onSubmit={() => follow(submit())}
    >
      <div ref={place} className="grid gap-4">
        <TextField
          name="title"
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for the form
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
            onChange={(start_at) => change({ start_at })}
          />
          <DateTimeField
            clearable
            name="end_at"
            label={t('schedule.end')}
            value={draft.end_at}
            error={errorOf('end_at')}
            usualTime={startTime || usualTime}
            from={startTime ? draft.start_at : undefined}
            onChange={(end_at) => change({ end_at })}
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
          onChange={(changed) => {
            setReminders(known.reminders);
            change({ reminders: changed });
          }}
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
    </Form>
  );
}
