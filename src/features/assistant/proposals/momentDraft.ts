import type { ProfileChatToolProposal } from '../chat/records.ts';
import { argumentsSatisfySchema } from './argumentsSatisfySchema.ts';
import { toolName } from './proposedTool.ts';

const placeholder =
  /^((会议)?纪要(内容)?|记录(内容)?|正文|内容)?[：:]?(待补充|待填写|待提供|暂无内容|尚无内容|请补充内容|请提供内容)[。.!！…]*$/;

const isPlaceholder = (content: unknown): boolean =>
  typeof content === 'string' && placeholder.test(content.replaceAll(/[\s*#_]/g, ''));

const createsMoment = ({ tool }: ProfileChatToolProposal): boolean =>
  toolName(tool) === 'create_moment';

/** Whether a proposal would save a note without content. The assistant asks for the content instead. */
export function isMomentDraftWithoutContent(proposal: ProfileChatToolProposal): boolean {
  const { status, destructive, arguments: values } = proposal;
  if (!createsMoment(proposal) || status !== 'pending' || destructive) return false;
  if (Array.isArray(values.sources) ? values.sources.length > 0 : values.sources) return false;
  return (
    !argumentsSatisfySchema(values, { required: ['content'] }) || isPlaceholder(values.content)
  );
}

/** Whether the newest note that the assistant proposes still lacks its content. */
export function awaitsMomentContent(proposals: ProfileChatToolProposal[]): boolean {
  const newest = proposals.findLast(createsMoment);
  return newest !== undefined && isMomentDraftWithoutContent(newest);
}
