import { useParams } from 'react-router';
import MeetingDetail from './MeetingDetail.tsx';

/** A moment as a page of its own. */
export default function MeetingDetailRoute() {
  return <MeetingDetail meetingId={Number(useParams().id)} variant="page" />;
}
