/*
 * Turns the sorted records of a day into rows and keeps their order. A record holds either a
 * moment or a chat, which decides how its row is built. The rows carry a path, and opening one
 * hands this path to the parent, which does the navigation.
 */
import { MomentTypeIcon } from '#features/moments/display/MomentTypeIcon.tsx';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import { momentDisplayTitle } from '#models/moments/momentTitle.ts';
import { appRoutes } from '#routing/paths.ts';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { MessageSquareIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { DayRecord } from './dayRecords.ts';
import { durationText } from './durationText.ts';
import type { ActivityDayChat, ActivityDayMoment } from './records.ts';

interface DayRecordListProps {
  records: readonly DayRecord[];
  onOpen: (path: string) => void;
}

/** Lists the moments and chats of a day, each with a link. */
export function DayRecordList({ records, onOpen }: DayRecordListProps) {
  const { t } = useTranslation();
  // Read through a selector, so that the rows are rendered again when titles arrive after the day
  // itself.
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const heading = t('record.activity.dayRecords');
  // Gives a row both its target and the handler, so that the two can't point to different paths.
  const wayTo = (path: string) => ({ to: path, onOpen: () => onOpen(path) });

  // If no title can be found, a general text takes its place. A duration of 0 becomes false and is
  // filtered out together with its separator, so such a row shows just the time of day.
  const momentRow = ({
    moment_id,
    title,
    type,
    occurred_at,
    duration_seconds,
  }: ActivityDayMoment) => (
    <ListRow
      key={moment_id}
      leading={<MomentTypeIcon moment={{ type }} />}
      title={
        momentDisplayTitle(moment_id, title, titles, occurred_at) ||
        t('record.activity.momentFallback')
      }
      description={[
        formatTimeOfDay(occurred_at),
        duration_seconds > 0 && durationText(duration_seconds),
      ]
        .filter(Boolean)
        .join(' · ')}
      {...wayTo(`${appRoutes.timeline}?id=${moment_id}`)}
    />
  );
  // Has the same shape as the row of a moment, but with a fixed word instead of a duration. The
  // path includes the anchor message, if the chat has one.
  const chatRow = ({ session_id, title, first_message_at, anchor_message_id }: ActivityDayChat) => (
    <ListRow
      key={session_id}
      leading={<MessageSquareIcon size={15} />}
      title={title || t('record.activity.chatFallback')}
      description={[formatTimeOfDay(first_message_at), t('record.activity.chatRecord')]
        .filter(Boolean)
        .join(' · ')}
      {...wayTo(appRoutes.chatThread(session_id, anchor_message_id))}
    />
  );

  return (
    <PageSection title={heading}>
      <List label={heading}>
        {records.map(({ moment, chat }) => (moment ? momentRow(moment) : chatRow(chat)))}
      </List>
    </PageSection>
  );
}
