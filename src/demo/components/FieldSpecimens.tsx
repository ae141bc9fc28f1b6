/*
 * Renders specimens of the form fields, from text inputs to the month calendar, each in several
 * states. Interactive wraps the controls that should respond: it starts from an initial value and
 * hands the current value and a change function to its child function. Example wraps the fixed
 * states, where change handlers do nothing or are left out. The date constants are made once for
 * the module and shared by both calendars.
 */
import { displayModes } from '#features/skins/themes/useThemeChoice.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Switch } from '#ui/base/Switch.tsx';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { MonthCalendar } from '#ui/calendar/MonthCalendar.tsx';
import { Range } from '#ui/common/Range.tsx';
import { PasswordField } from '#ui/form/PasswordField.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { Example, Interactive, Specimens } from './Specimens.tsx';

/**
 * Read once when the module loads, so the date does not move on if the page stays open past
 * midnight. The calendar specimens and the marked days thus agree on the same month.
 */
const today = new Date();
/**
 * Marks the 2nd, 3rd, 9th and 17th of the current month; every month has these days, so none rolls
 * over into the next. The keys come from dayKey, the same function that makes selectedKey below,
 * so both are in the same form.
 */
const markedDays = new Set(
  [2, 3, 9, 17].map((day) => dayKey(new Date(today.getFullYear(), today.getMonth(), day))),
);

export function FieldSpecimens() {
  const { t } = useTranslation();
  // Turns the display modes of the application into tabs. It runs during render because the labels
  // depend on the language. The cast widens the id to string, which matches the string state that
  // Interactive holds. The specimens below select 'light' and 'dark' by value, so these ids must
  // exist in displayModes.
  const modes = displayModes.map(({ id, labelKey }) => ({
    value: id as string,
    label: t(labelKey),
  }));
  // One label serves all TextField and TextArea specimens, so they differ only in their state.
  const label = t('login.username');
  // Some specimens depend on small details. The second TextArea repeats a line four times, more
  // than its three rows, to show overflow. The switches use String(checked) as key since a boolean
  // is no valid key type; both arrays may use 'true' and 'false' because keys need to be unique
  // only within one array. The first calendar keeps month and day in one object, so each handler
  // passes both and carries over the one it does not change. The second opens on the previous
  // month: in January, month -1 becomes December of the year before, and day 1 avoids rollover
  // from the 31st.
  return (
    <>
      <Specimens name="TextField" column="16rem">
        <Example>
          <TextField label={label} placeholder={t('login.usernamePlaceholder')} />
        </Example>
        <Example>
          <TextField label={label} defaultValue="林予安" />
        </Example>
        <Example>
          <TextField
            label={label}
            error={t('common.userNameTooLong', { max: 40 })}
            defaultValue="林予安"
          />
        </Example>
        <Example>
          <TextField label={label} disabled defaultValue="林予安" />
        </Example>
      </Specimens>
      <Specimens name="TextArea" column="16rem">
        <Example>
          <TextArea label={label} rows={3} placeholder={t('login.usernamePlaceholder')} />
        </Example>
        <Example>
          <TextArea label={label} rows={3} defaultValue={`${t('errors.crashHint')}\n`.repeat(4)} />
        </Example>
        <Example>
          <TextArea label={label} rows={3} error={t('errors.api.invalid')} />
        </Example>
        <Example>
          <TextArea label={label} rows={3} disabled defaultValue={t('errors.crashHint')} />
        </Example>
      </Specimens>
      <Specimens name="PasswordField" column="16rem">
        <Example>
          <PasswordField aria-label={t('login.password')} placeholder={t('login.password')} />
        </Example>
        <Example>
          <PasswordField aria-label={t('login.password')} defaultValue="sample" />
        </Example>
        <Example>
          <PasswordField
            aria-label={t('login.password')}
            aria-invalid
            inputClassName="vl-input vl-input--invalid pr-11"
            defaultValue="sample"
          />
        </Example>
        <Example>
          <PasswordField aria-label={t('login.password')} disabled defaultValue="sample" />
        </Example>
      </Specimens>
      <Specimens name="Switch">
        <Interactive captioned initial={true}>
          {(checked, change) => (
            <Switch checked={checked} onChange={change} aria-label={t('ui2.displayMode')} />
          )}
        </Interactive>
        <Interactive captioned initial={false}>
          {(checked, change) => (
            <Switch checked={checked} onChange={change} aria-label={t('ui2.displayMode')} />
          )}
        </Interactive>
        {[true, false].map((checked) => (
          <Example key={String(checked)}>
            <Switch
              checked={checked}
              onChange={() => {}}
              loading
              aria-label={t('ui2.displayMode')}
            />
          </Example>
        ))}
        {[true, false].map((checked) => (
          <Example key={String(checked)}>
            <Switch
              checked={checked}
              onChange={() => {}}
              disabled
              aria-label={t('ui2.displayMode')}
            />
          </Example>
        ))}
      </Specimens>
      <Specimens name="SegmentedTabs" column="18rem">
        <Interactive captioned initial="light">
          {(value, change) => (
            <SegmentedTabs
              label={t('ui2.displayMode')}
              value={value}
              onChange={change}
              tabs={modes}
            />
          )}
        </Interactive>
        <Interactive captioned initial="light">
          {(value, change) => (
            <SegmentedTabs
              label={t('ui2.displayMode')}
              value={value}
              onChange={change}
              tabs={modes}
              sizing="content"
            />
          )}
        </Interactive>
        <Example>
          <SegmentedTabs
            label={t('ui2.displayMode')}
            value="dark"
            onChange={() => {}}
            tabs={modes}
            disabled
          />
        </Example>
      </Specimens>
      <Specimens name="Range" column="16rem">
        <Interactive captioned initial={40}>
          {(value, change) => (
            <Range
              value={value}
              onChange={(event) => change(event.target.valueAsNumber)}
              aria-label={t('ui2.displayMode')}
            />
          )}
        </Interactive>
        <Example>
          <Range value={40} disabled readOnly aria-label={t('ui2.displayMode')} />
        </Example>
      </Specimens>
      <Specimens name="MonthCalendar" column="20rem">
        <Interactive captioned initial={{ month: today, day: today as Date | undefined }}>
          {({ month, day }, change) => (
            <MonthCalendar
              markedDays={markedDays}
              selectedKey={day && dayKey(day)}
              viewMonth={month}
              onViewMonthChange={(next) => change({ month: next, day })}
              onSelect={(next) => change({ month, day: next })}
              onClear={() => change({ month, day: undefined })}
            />
          )}
        </Interactive>
        <Example>
          <MonthCalendar
            embedded
            markedDays={new Set()}
            viewMonth={new Date(today.getFullYear(), today.getMonth() - 1, 1)}
            onViewMonthChange={() => {}}
            onSelect={() => {}}
          />
        </Example>
      </Specimens>
    </>
  );
}
