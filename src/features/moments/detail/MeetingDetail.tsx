import { MeetingDetailView } from './MeetingDetailView.tsx';
import { useMeetingDetailWorkspace } from './useMeetingDetailWorkspace.ts';
import type { MeetingDetailProps } from './summary/useTableOfContents.ts';

const OpenedMoment = (props: MeetingDetailProps) => (
  <MeetingDetailView workspace={useMeetingDetailWorkspace(props)} />
);

/** A moment, with everything that can be done with it. Another moment begins anew. */
export default function MeetingDetail(props: MeetingDetailProps) {
  return <OpenedMoment key={props.meetingId} {...props} />;
}
