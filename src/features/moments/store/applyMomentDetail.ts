import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { momentDate } from '../timeline/groupMomentsByDay.ts';
import { type MomentState, openDetail } from './state.ts';

export const replaceMoment = (moments: Moment[], moment: Moment): Moment[] =>
  moments.map((each) => (each.id === moment.id ? moment : each));

/** Replaces the moment in the timeline, or adds it at the top. A moment that is older than all loaded ones is not added. */
export function putMoment({ moments, hasMoreMoments }: MomentState, moment: Moment): Moment[] {
  if (moments.some(({ id }) => id === moment.id)) return replaceMoment(moments, moment);
  const last = moments.at(-1);
  const isFurtherBack = hasMoreMoments && last && momentDate(moment) < momentDate(last);
  return isFurtherBack ? moments : [moment, ...moments];
}

/** Updates a moment in the timeline and on its page, if it is shown there. */
export function applyMomentDetail(state: MomentState, detail: MomentDetail): Partial<MomentState> {
  const { moment, summary_document } = detail;
  const { moments, timelineAiTitles } = state;
  const title = summary_document?.title.trim();
  return {
    moments: replaceMoment(moments, moment),
    ...(openDetail(state, moment.id) && { currentDetail: detail }),
    ...(title && { timelineAiTitles: { ...timelineAiTitles, [moment.id]: title } }),
  };
}

/** Updates a moment, and adds it to the timeline if it is missing there. */
export const takeNewDetail = (state: MomentState, detail: MomentDetail): Partial<MomentState> => ({
  ...applyMomentDetail(state, detail),
  moments: putMoment(state, detail.moment),
});
