/*
 * Builds the one-line text of a proposal. The summary from the service is used if it suits the
 * current language, otherwise a translated phrase for the tool. Either can be completed with a
 * detail taken from the argument rows.
 */
import { currentLanguage } from '#texts/languages.ts';
import { t } from '#texts/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { type ArgumentRow, lastSegment } from './argumentRows.ts';
import { toolName } from './proposedTool.ts';

const naming = ['title', 'name', 'personName', 'chatName'];

/**
 * The order of the rows decides, not the order of the names.
 */
const valueNamed = (rows: ArgumentRow[], names: string[]): string | undefined =>
  rows.find(({ path }) => names.includes(lastSegment(path)))?.value;

const sentence = (action: string, detail?: string): string =>
  detail ? t('proposalPreview.sentence', { action, detail }) : action;

/** The service writes its summaries in Chinese, some of them with the name of the tool in it. */
const isReadable = (summary: string, tool: string): boolean =>
  currentLanguage() === 'zh' && /\p{Script=Han}/u.test(summary) && !summary.includes(tool);

/** What the assistant wants to do, in one line. */
export function proposalSentence(proposal: ProfileChatToolProposal, rows: ArgumentRow[]): string {
  const summary = proposal.summary.trim();
  const tool = toolName(proposal.tool);
  if (isReadable(summary, tool)) {
    const name = valueNamed(rows, naming);
    // Spreading counts code points, not UTF-16 units. A summary of 12 still takes the name, one of
    // 13 only if the proposal is destructive.
    const isShort = proposal.destructive || [...summary].length <= 12;
    const adds = name !== undefined && isShort && !summary.includes(name);
    return sentence(summary, adds ? name.split('\n')[0] : undefined);
  }
  // The empty default makes a tool without a translation fall through to the generic text.
  const action = t(`proposalPreview.tools.${tool}`, { defaultValue: '' });
  if (!action) return t('proposalPreview.generic');
  return sentence(action, valueNamed(rows, [...naming, 'summary']) ?? rows[0]?.value);
}
