import type { SummarySectionKind } from '#models/summary/records.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';

/** The sections of a summary for which every skin has an icon. Other sections keep their standard icon. */
export type DrawnSection = Extract<
  SummarySectionKind,
  | 'todo'
  | 'decisions'
  | 'meeting_overview'
  | 'questions'
  | 'knowledge_points'
  | 'examples'
  | 'risks_issues'
  | 'conflicts'
  | 'timeline'
  | 'quotes'
  | 'speakers'
  | 'full_content'
>;

export type DrawnMoment =
  | 'conversation'
  | 'note'
  | 'image'
  | 'file'
  | 'link'
  | 'feed'
  | 'reflection';

export type NavItem = SkinSlots['nav.icon']['item'];
