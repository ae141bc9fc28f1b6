import '#base/unbuilt.ts';
import { useParams } from 'react-router';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';
import { useMomentStore } from '../momentStore.ts';
import { momentDisplayTitle } from '../momentTitle.ts';

export default function MeetingDetailRoute() {
  const id = Number(useParams().id);
  const moment = useMomentStore(({ moments }) => moments.find((each) => each.id === id));
  const summaryTitles = useMomentStore(({ timelineAiTitles }) => timelineAiTitles);
  const name = moment && momentDisplayTitle(id, moment.title, summaryTitles, moment.occurred_at);
  return <NotBuiltPage name={name} />;
}
