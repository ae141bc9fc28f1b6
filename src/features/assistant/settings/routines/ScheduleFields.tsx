/*
 * Draws the schedule part of the routine form: how often, at what time or by which cron
 * expression, and in which time zone. The state lives in the parent: the inputs show `form` and
 * report partial changes through `change`, and `wrong` names the one field that gets an error
 * text.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { TimeField } from '#ui/form/TimeField.tsx';
import { type RoutinePartProps, routineRepeats, routineTimeZones } from './routineForm.ts';

/**
 * The chosen repetition decides which inputs exist. "weekly" adds the day chips, and "custom"
 * replaces the time by a cron expression. This matches cronOf, which reads `cron` for "custom" and
 * otherwise checks `time`.
 */
export function ScheduleFields({ form, change, wrong }: RoutinePartProps) {
  const { t } = useTranslation();
  const { repeat, time, cron, time_zone } = form;
  // The current zone is passed to routineTimeZones so that a stored zone stays selectable even if
  // the browser doesn't list it.
  return (
    <>
      <SelectField
        label={t('assistant.settings.routines.form.repeat')}
        value={repeat}
        options={routineRepeats.map((value) => ({
          value,
          label: t(`assistant.settings.routines.form.${value}`),
        }))}
        onChange={(repeat) => change({ repeat })}
      />
      {repeat === 'weekly' && <DayChips {...{ form, change, wrong }} />}
      {repeat === 'custom' ? (
        <div className="grid gap-1">
          <TextField
            className="font-mono"
            spellCheck={false}
            label={t('assistant.settings.routines.form.cron')}
            placeholder="0 8 * * 1-5"
            value={cron}
            error={wrong === 'cron' && t('assistant.settings.routines.form.cronInvalid')}
            onChange={({ target }) => change({ cron: target.value })}
          />
          <p className="text-xs text-muted">{t('assistant.settings.routines.form.cronHint')}</p>
        </div>
      ) : (
        <TimeField
          label={t('assistant.settings.routines.form.time')}
          value={time}
          error={wrong === 'time' && t('assistant.settings.required')}
          onChange={(chosen) => change({ time: chosen })}
        />
      )}
      <SelectField
        label={t('assistant.settings.routines.form.timeZone')}
        value={time_zone}
        options={routineTimeZones(time_zone).map((value) => ({ value, label: value }))}
        onChange={(zone) => change({ time_zone: zone })}
      />
    </>
  );
}

/** The week begins with Monday. Day 0 is Sunday. */
const days = [1, 2, 3, 4, 5, 6, 0] as const;

/**
 * Lets the user switch single weekdays on and off. Removing the last one is possible and leaves an
 * empty list, which cronOf answers with "days" when the form is read.
 */
function DayChips({ form, change, wrong }: RoutinePartProps) {
  const { t } = useTranslation();
  const chosen = form.days;
  return (
    <fieldset className="grid gap-1.5">
      <legend className="vl-label mb-1.5">{t('assistant.settings.routines.form.days')}</legend>
      <div className="flex flex-wrap gap-1.5">
        {days.map((day) => {
          // The chosen days keep the order of the clicks, not that of the week. With [1], a click
          // on Wednesday gives [1, 3], and another on Monday gives [3].
          const isChosen = chosen.includes(day);
          // The type keeps a click from submitting a surrounding form.
          return (
            <button
              key={day}
              type="button"
              aria-pressed={isChosen}
              className={cn(
                'min-h-9 min-w-11 rounded-full border px-3 text-sm transition-colors',
                isChosen
                  ? 'border-accent bg-accent-soft text-accent'
                  : 'border-line text-muted hover:border-line-strong',
              )}
              onClick={() =>
                change({
                  days: isChosen ? chosen.filter((each) => each !== day) : [...chosen, day],
                })
              }
            >
              {t(`assistant.settings.routines.trigger.weekdayChip.${day}`)}
            </button>
          );
        })}
      </div>
      {wrong === 'days' && (
        <p className="vl-field-error">{t('assistant.settings.routines.form.daysRequired')}</p>
      )}
    </fieldset>
  );
}
