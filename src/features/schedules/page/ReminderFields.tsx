/*
 * Edits a list of reminder drafts that belongs to the parent. Each row is a select whose value is
 * a number of minutes as text, or an empty text for no reminder. Choosing, adding and removing
 * build a new array and pass it to `onChange`, and the rows change when the new list comes back as
 * a prop.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { PlusIcon } from '#ui/icons/icons.ts';
import {
  mostReminders,
  type ReminderDraft,
  reminderDraft,
  reminderFieldName,
  reminderPresets,
} from './reminderDrafts.ts';
import { reminderLeadLabel } from './reminderLeadLabel.ts';

interface ReminderFieldsProps {
  reminders: ReminderDraft[];
  /** Returns the error of the field with this name. */
  errorOf: (name: string) => string | undefined;
  onChange: (reminders: ReminderDraft[]) => void;
}

/** Lets the user choose up to five reminders before the start. */
export function ReminderFields({ reminders, errorOf, onChange }: ReminderFieldsProps) {
  const { t } = useTranslation();

  /** Returns the options for a reminder: the usual times before the start, and the time that is currently set. */
  function optionsOf({ minutes }: ReminderDraft) {
    // The empty text is handled first, because `Number('')` is 0 and would add an option of zero
    // minutes. Text that isn't a number is dropped by the filter.
    const own = minutes.trim() === '' ? [] : [Number(minutes)].filter(Number.isFinite);
    // The set removes a time that is also a preset. With presets of 10 and 60, a current time of
    // 25 would give 10, 25, 60. The compare function is needed because the default order is that
    // of text, where 100 comes before 25.
    const leads = [...new Set([...reminderPresets, ...own])].sort((one, other) => one - other);
    return [
      { value: '', label: t('schedule.ui2.noReminder') },
      ...leads.map((lead) => ({ value: String(lead), label: reminderLeadLabel(lead, t) })),
    ];
  }
  function add(): void {
    const takenMinutes = reminders.map(({ minutes }) => minutes.trim());
    // Takes the first preset that no row uses yet. If all are in use, `free` is undefined.
    const free = reminderPresets.map(String).find((preset) => !takenMinutes.includes(preset));
    onChange([...reminders, reminderDraft(free)]);
  }

  return (
    <fieldset className="grid gap-2">
      <legend className="vl-label mb-1.5">{t('schedule.ui2.reminders')}</legend>
      {reminders.map((reminder, row) => {
        // The name follows the position of the row, while the React key belongs to the draft, so
        // the other rows keep their elements when one is removed.
        const name = reminderFieldName(row);
        return (
          <div key={reminder.key} className="flex items-start gap-2">
            <SelectField
              name={name}
              aria-label={t('schedule.ui2.reminderN', { n: row + 1 })}
              value={reminder.minutes}
              options={optionsOf(reminder)}
              error={errorOf(name)}
              onChange={(minutes) =>
                onChange(reminders.map((each) => (each === reminder ? { ...each, minutes } : each)))
              }
            />
            {reminders.length > 1 && (
              <DeleteIconButton
                className="vl-reach mt-1"
                title={t('schedule.ui2.remove')}
                label={t('schedule.removeReminder')}
                onClick={() => onChange(reminders.filter((each) => each !== reminder))}
              />
            )}
          </div>
        );
      })}
      {reminders.length < mostReminders && (
        <Button variant="ghost" size="sm" className="-ms-3 justify-self-start" onClick={add}>
          <PlusIcon size={14} />
          {t('schedule.ui2.addReminder')}
        </Button>
      )}
    </fieldset>
  );
}
