/*
 * Feeds long texts, a long unspaced string and a long run of items to many components in a narrow
 * column, so that wrapping, truncation and scrolling can be seen. A few constants supply almost
 * all the oversized content, and the same ones return in cards, lists, fields, notices, tabs,
 * menus and dialogs. Most specimens are static; the segmented tabs keep their choice through
 * Interactive, and the menu, dialog and toast show their content after a click.
 */
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Tabs } from '#ui/base/Tabs.tsx';
import { Card, CardDescription, CardFooter, CardHeader, CardTitle } from '#ui/common/Card.tsx';
import { Dialog } from '#ui/common/Dialog.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { InfoIcon, MicIcon } from '#ui/icons/icons.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { Interactive, Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

/**
 * Ordinary words with spaces, so the text can wrap between them. Its longest word has 20 letters,
 * which still needs room in a small button or label.
 */
const sentence = 'Compte rendu de la réunion trimestrielle de coordination interprofessionnelle';
/**
 * A shorter text for the segmented tabs, where it stands between two short translated labels and
 * makes the segments uneven in length.
 */
const phrase = 'Compte rendu de la réunion';
/**
 * Contains no space, so it cannot wrap between words. A component must break inside it, cut it off
 * or scroll; otherwise it widens its box. It is only shown as text, and nothing here requests it.
 */
const oneWord = 'https://example.com/records/2026-03-14T09:26:53.589Z/transcript/7f3a9c21';
/**
 * The index starts at 0, so adding 1 gives the strings 1 to 31. They are strings because they
 * serve as tab values, and the first must stay equal to the default value of Tabs.Root for a panel
 * to show at the start.
 */
const manyDays = Array.from({ length: 31 }, (_, day) => String(day + 1));

/** Shows components whose content is larger than their space. */
export function OverfullSpecimens() {
  const { t } = useTranslation();
  const showToast = useToast();
  // Each text is both the value and the label of a segment, so the three must differ. The middle
  // one equals the initial value given to Interactive, which makes it the selected segment at
  // first.
  const choices = [t('common.all'), phrase, t('common.done')];
  // The column width of 18rem creates the lack of space, so a wider one would weaken the
  // specimens. The min-w-0 classes matter for the same reason: a grid or flex child does not
  // shrink below its content by default, and the long string would push the column wider instead
  // of testing the component. The dropdown holds 33 items, two long ones and 31 days, to make it
  // tall. The dialog body repeats its text 40 times, with a trailing space that keeps the copies
  // apart.
  return (
    <Specimens name="过满 · 内容超出位置" column="18rem">
      <Card className="min-w-0">
        <CardHeader>
          <CardTitle>{sentence}</CardTitle>
          <CardDescription>{oneWord}</CardDescription>
        </CardHeader>
        <CardFooter>
          <Button size="sm">{sentence}</Button>
          <Button size="sm" variant="secondary">
            {t('common.cancel')}
          </Button>
        </CardFooter>
      </Card>
      <div className="vl-card min-w-0 p-2">
        <List label={sentence}>
          {[sentence, oneWord].map((title) => (
            <ListRow
              key={title}
              leading={<MicIcon size={16} />}
              title={title}
              description={title}
              meta="100:24:00"
            />
          ))}
        </List>
      </div>
      <StatList>
        <Stat label={sentence} value="12 345 678" unit="min" />
        <Stat label={oneWord} value="98 765 432" unit="min" />
      </StatList>
      <TextField label={sentence} defaultValue={oneWord} error={`${sentence} ${oneWord}`} />
      <Notice icon={<InfoIcon size={16} />} action={<Button size="sm">{t('common.view')}</Button>}>
        {sentence} {oneWord}
      </Notice>
      <ErrorNotice message={`${sentence} ${oneWord}`} onRetry={demoRetry} />
      <Interactive initial={phrase}>
        {(value, onChange) => (
          <SegmentedTabs
            label={sentence}
            {...{ value, onChange }}
            tabs={choices.map((choice) => ({ value: choice, label: choice }))}
          />
        )}
      </Interactive>
      <Tabs.Root defaultValue="1" className="min-w-0">
        <Tabs.List aria-label={sentence}>
          {manyDays.map((day) => (
            <Tabs.Trigger key={day} value={day}>
              {day}
            </Tabs.Trigger>
          ))}
        </Tabs.List>
        {manyDays.map((day) => (
          <Tabs.Content key={day} value={day} className="pt-3">
            {sentence}
          </Tabs.Content>
        ))}
      </Tabs.Root>
      <EmptyState compact title={sentence} hint={oneWord} />
      <PageHeader
        title={sentence}
        description={oneWord}
        actions={<Button size="sm">{t('common.save')}</Button>}
      />
      <div className="flex flex-wrap content-start gap-3">
        <DropdownMenu.Root>
          <DropdownMenu.Trigger>
            <Button variant="secondary">DropdownMenu</Button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content>
            <DropdownMenu.Item>{sentence}</DropdownMenu.Item>
            <DropdownMenu.Item>{oneWord}</DropdownMenu.Item>
            {manyDays.map((day) => (
              <DropdownMenu.Item key={day}>{day}</DropdownMenu.Item>
            ))}
          </DropdownMenu.Content>
        </DropdownMenu.Root>
        <Dialog.Root>
          <Dialog.Trigger asChild>
            <Button variant="secondary">Dialog</Button>
          </Dialog.Trigger>
          <Dialog.Content>
            <Dialog.Header>
              <Dialog.Title>{sentence}</Dialog.Title>
              <Dialog.Description>{oneWord}</Dialog.Description>
            </Dialog.Header>
            <Dialog.Body>{`${sentence} ${oneWord} `.repeat(40)}</Dialog.Body>
            <Dialog.Footer>
              <Dialog.Close asChild>
                <Button variant="secondary">{t('common.cancel')}</Button>
              </Dialog.Close>
              <Dialog.Close asChild>
                <Button>{sentence}</Button>
              </Dialog.Close>
            </Dialog.Footer>
          </Dialog.Content>
        </Dialog.Root>
        <Button variant="secondary" onClick={() => showToast(`${sentence} ${oneWord}`, 'warning')}>
          Toast
        </Button>
      </div>
    </Specimens>
  );
}
