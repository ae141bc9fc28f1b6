import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummarySection } from '#models/summary/records.ts';

const isTicked = (section: SummarySection): boolean =>
  section.kind === 'todo' && section.tasks.some(({ status }) => status !== 'pending');

/** Whether somebody has changed a summary, in any of its languages: a new one would not have that. */
export function isSummaryEdited(
  detail?: Pick<MomentDetail, 'summary_document' | 'summary_documents'>,
): boolean {
  const documents = detail ? [detail.summary_document, ...detail.summary_documents] : [];
  const sections = documents.flatMap((document) => document?.sections ?? []);
  return sections.some((section) => section.origin === 'user_edited' || isTicked(section));
}
