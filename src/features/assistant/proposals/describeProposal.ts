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

/** The number of fields that are shown until the user expands the list. */
export const shownRows = 3;

const isLongValue = ({ value }: ArgumentRow): boolean =>
  value.length > 140 || value.split('\n').length > 3;

const lacks = (
  { arguments: values, input_schema: schema }: ProfileChatToolProposal,
  name: string,
) =>
  Array.isArray(schema?.required) &&
  schema.required.includes(name) &&
  !argumentsSatisfySchema(values, { required: [name] });

/** Returns why the action can't run yet, and what the user can do about it. */
function missingText(proposal: ProfileChatToolProposal, createsMoment: boolean): string {
  if (!createsMoment) return t('proposalPreview.missing');
  if (lacks(proposal, 'content')) return t('proposalPreview.moment.missingContent');
  if (lacks(proposal, 'title')) return t('proposalPreview.moment.missingTitle');
  return t('proposalPreview.moment.unavailable');
}

function momentAction(createsMoment: boolean, processes: boolean): string {
  if (!createsMoment) return t('proposalPreview.moment.generate');
  return t(`proposalPreview.moment.${processes ? 'saveAndGenerate' : 'save'}`);
}

function identityText(values: ProfileChatToolProposal['arguments']): string {
  const asBot = ['FEISHU_SEND_IDENTITY_BOT', 'BOT', 2].includes(values.identity as string | number);
  return t(`proposalPreview.feishuIdentity.${asBot ? 'bot' : 'user'}`);
}

function approveText(proposal: ProfileChatToolProposal, ownAction?: string): string {
  if (proposal.destructive) return t('assistant.proposal.approveDestructive');
  if (ownAction) return ownAction;
  if (toolName(proposal.tool) === 'routine_enable') return t('assistant.settings.routines.confirm');
  return t('assistant.proposal.approve');
}

/** Returns the texts on the card of a proposal, and how to show them. */
export function describeProposal(proposal: ProfileChatToolProposal) {
  const { arguments: values, input_schema: schema } = proposal;
  const tool = toolName(proposal.tool);
  const createsMoment = tool === 'create_moment';
  const processes = tool === 'process_moment' || (createsMoment && values.process === true);
  const writesFile = isFileWrite(proposal);
  const runsScript = isScriptRun(proposal);
  const consequential = isConsequential(proposal);

  const allRows = proposalArgumentRows(values, proposal.tool);
  const rows = createsMoment
    ? allRows.filter(({ path }) => path !== 'type' && path !== 'process')
    : allRows;
  const ownAction = createsMoment || processes ? momentAction(createsMoment, processes) : undefined;
  const action = t(`proposalPreview.tools.${tool}`, { defaultValue: t('proposalPreview.unknown') });
  const target = (writesFile && values.path) || (runsScript && values.script_path);
  const heading =
    ownAction ??
    (typeof target === 'string'
      ? t('proposalPreview.sentence', { action, detail: target })
      : action);
  const naming = rows.find(({ path }) => lastSegment(path) === 'title') ?? rows[0];
  const complete = Object.keys(values).length > 0 && argumentsSatisfySchema(values, schema);

  return {
    createsMoment,
    processes,
    writesFile,
    runsScript,
    consequential,
    rows,
    isLong: (consequential && rows.length > shownRows) || rows.some(isLongValue),
    title: consequential ? heading : proposalSentence(proposal, rows),
    /** The title or first value of the action. Shown when the card is reduced to one line. */
    gist: consequential && !writesFile && !runsScript ? naming?.value : undefined,
    identity: tool === 'feishu_send_message' ? identityText(values) : undefined,
    /** Undefined if the action can run. */
    missing: complete ? undefined : missingText(proposal, createsMoment),
    approve: approveText(proposal, ownAction),
  };
}

export type ProposalDescription = ReturnType<typeof describeProposal>;
