import '#base/unbuilt.ts';

export interface AnnouncementNoticeProps {
  userId: number;
}

/** Shows the newest important announcement once. */
export const AnnouncementNotice = (_props: AnnouncementNoticeProps): null => null;
