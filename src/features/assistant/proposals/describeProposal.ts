import type { JsonObject } from '@bufbuild/protobuf';
import { asText } from '#base/asText.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { type ArgumentRow, lastSegment, proposalArgumentRows } from './argumentRows.ts';
import { argumentsSatisfySchema } from './argumentsSatisfySchema.ts';
import { isConsequential, isFileWrite, isScriptRun, toolName } from './proposedTool.ts';

const naming = ['title', 'name', 'personName', 'chatName'];

const valueNamed = (rows: ArgumentRow[], names: string[]): string | undefined =>
  rows.find(({ path }) => names.includes(lastSegment(path)))?.value;

const sentence = (action: string, detail?: string): string =>
  detail ? t('proposalPreview.sentence', { action, detail }) : action;

/** Whether the user can understand the summary of a proposal. The service writes all summaries in Chinese. */
const isReadable = (summary: string, tool: string): boolean =>
  currentLanguage() === 'zh' && /\p{Script=Han}/u.test(summary) && !summary.includes(tool);

/** Returns a sentence that says what the assistant wants to do. */
function proposalSentence(proposal: ProfileChatToolProposal, rows: ArgumentRow[]): string {
  const summary = proposal.summary.trim();
  const tool = toolName(proposal.tool);
  if (isReadable(summary, tool)) {
    const name = valueNamed(rows, naming);
    const isShort = proposal.destructive || [...summary].length <= 12;
    const adds = name !== undefined && isShort && !summary.includes(name);
    return sentence(summary, adds ? name.split('\n')[0] : undefined);
  }
  const action = t(`proposalPreview.tools.${tool}`, { defaultValue: '' });
  if (!action) return t('proposalPreview.generic');
  return sentence(action, valueNamed(rows, [...naming, 'summary']) ?? rows[0]?.value);
}

/** The kinds of actions whose cards differ. */
type ProposalKind = 'file' | 'script' | 'note' | 'summary' | 'routine' | 'other';

function kindOf(proposal: ProfileChatToolProposal): ProposalKind {
  if (isFileWrite(proposal)) return 'file';
  if (isScriptRun(proposal)) return 'script';
  switch (toolName(proposal.tool)) {
    case 'create_moment':
      return 'note';
    case 'process_moment':
      return 'summary';
    case 'routine_enable':
      return 'routine';
    default:
      return 'other';
  }
}

function iconOf(
  { destructive, status, arguments: values }: ProfileChatToolProposal,
  kind: ProposalKind,
): ProposalKind | 'danger' | 'done' {
  if (destructive) return 'danger';
  if (status === 'executed') return 'done';
  return kind === 'note' && values.process === true ? 'summary' : kind;
}

const noteLooks: Record<string, ArgumentRow['look']> = { title: 'heading', content: 'markdown' };

/** Returns the fields of an action. The fields of a new note that its heading describes are left out. */
function rowsOf({ arguments: values, tool }: ProfileChatToolProposal, kind: ProposalKind) {
  const rows = proposalArgumentRows(values, tool);
  if (kind !== 'note') return rows;
  return rows
    .filter(({ path }) => path !== 'type' && path !== 'process')
    .map((row) => ({ ...row, look: noteLooks[row.path] }));
}

/** Returns the fields that are shown until the user expands the list. */
function firstRowsOf(proposal: ProfileChatToolProposal, rows: ArgumentRow[]): ArgumentRow[] {
  if (isConsequential(proposal)) return rows.slice(0, 3);
  // Show every field as long as the user has to decide.
  return proposal.status === 'pending' ? rows : [];
}

const isLongValue = ({ value }: ArgumentRow): boolean =>
  value.length > 140 || value.split('\n').length > 3;

const lacks = (
  { arguments: values, input_schema: schema }: ProfileChatToolProposal,
  name: string,
) =>
  Array.isArray(schema?.required) &&
  schema.required.includes(name) &&
  !argumentsSatisfySchema(values, { required: [name] });

/** Returns why the action can't run yet, and what the user can do about it. Undefined if the action can run. */
function missingText(proposal: ProfileChatToolProposal, kind: ProposalKind): string | undefined {
  const { arguments: values, input_schema: schema } = proposal;
  if (Object.keys(values).length > 0 && argumentsSatisfySchema(values, schema)) return undefined;
  if (kind !== 'note') return t('proposalPreview.missing');
  if (lacks(proposal, 'content')) return t('proposalPreview.moment.missingContent');
  if (lacks(proposal, 'title')) return t('proposalPreview.moment.missingTitle');
  return t('proposalPreview.moment.unavailable');
}

/** Returns what happens to a note. Undefined if the action isn't about a note. */
function noteAction(values: JsonObject, kind: ProposalKind): string | undefined {
  if (kind === 'summary') return t('proposalPreview.moment.generate');
  if (kind !== 'note') return undefined;
  return t(`proposalPreview.moment.${values.process === true ? 'saveAndGenerate' : 'save'}`);
}

/** Returns what a consequential action does, with the file that it writes or runs. */
function headingOf({ arguments: values, tool }: ProfileChatToolProposal, kind: ProposalKind) {
  const action = t(`proposalPreview.tools.${toolName(tool)}`, {
    defaultValue: t('proposalPreview.unknown'),
  });
  if (kind === 'file') return sentence(action, asText(values.path));
  if (kind === 'script') return sentence(action, asText(values.script_path));
  return noteAction(values, kind) ?? action;
}

/** Returns the title or first value of a consequential action. */
function gistOf(rows: ArgumentRow[], kind: ProposalKind): string | undefined {
  if (kind === 'file' || kind === 'script') return undefined;
  return valueNamed(rows, ['title']) ?? rows[0]?.value;
}

function identityText(values: JsonObject): string {
  const asBot = ['FEISHU_SEND_IDENTITY_BOT', 'BOT', 2].includes(values.identity as string | number);
  return t(`proposalPreview.feishuIdentity.${asBot ? 'bot' : 'user'}`);
}

function approveText(
  { destructive, arguments: values }: ProfileChatToolProposal,
  kind: ProposalKind,
) {
  if (destructive) return t('assistant.proposal.approveDestructive');
  if (kind === 'routine') return t('assistant.settings.routines.confirm');
  return noteAction(values, kind) ?? t('assistant.proposal.approve');
}

/** Returns the texts on the card of a proposal, and how to show them. */
export function describeProposal(proposal: ProfileChatToolProposal) {
  const kind = kindOf(proposal);
  const rows = rowsOf(proposal, kind);
  const firstRows = firstRowsOf(proposal, rows);
  const consequential = isConsequential(proposal);
  return {
    kind,
    icon: iconOf(proposal, kind),
    rows,
    firstRows,
    isExpandable: firstRows.length < rows.length || rows.some(isLongValue),
    title: consequential ? headingOf(proposal, kind) : proposalSentence(proposal, rows),
    /** Shown after the title when the card is reduced to one line. */
    gist: consequential ? gistOf(rows, kind) : undefined,
    identity:
      toolName(proposal.tool) === 'feishu_send_message'
        ? identityText(proposal.arguments)
        : undefined,
    missing: missingText(proposal, kind),
    approve: approveText(proposal, kind),
  };
}

export type ProposalDescription = ReturnType<typeof describeProposal>;
