/*
 * Flattens the arguments of a tool into labelled rows, so that the user sees what would be set or
 * cleared. Objects and arrays are walked recursively, and each key is converted to camel case
 * before it is hidden, labelled or formatted. Fields that an update clears without listing them
 * are added afterwards, and then the rows are sorted by importance.
 */
import type { JsonObject, JsonValue } from '@bufbuild/protobuf';
import { isRecord } from '#base/isRecord.ts';
import { formatZonedTimestamp } from '#i18n/formatZonedTimestamp.ts';
import { t } from '#i18n/texts.ts';
import { toolName } from './proposedTool.ts';

/** A field that the tool would set, formatted for the user. */
export interface ArgumentRow {
  /** The path of the field in the arguments, for example "content.dueAt". */
  path: string;
  label: string;
  value: string;
  /** How the value is shown, if it isn't plain text after a label. */
  look?: 'heading' | 'markdown';
  /** Set when the tool would remove the value of the field. */
  cleared?: boolean;
}

/**
 * Names must be in camel case here, because keys are converted before the lookup.
 */
const hidden = new Set([
  'idempotency',
  'idempotencyKey',
  'expectedEtag',
  'expectedRevision',
  'updateMask',
  'sourceTask',
  'syncHotwords',
  'reminderId',
  'folderToken',
  'expectedSha256',
  'baseVersionId',
]);

const isHidden = (name: string): boolean => hidden.has(name) || /^ids?$|Ids?$/.test(name);

const enumTexts = {
  USER_TODO_STATUS_: 'labels.taskStatus',
  PROFILE_GOAL_STATUS_: 'labels.goalStatus',
  SCHEDULE_EVENT_STATUS_: 'schedule.status',
  VORLANE_INFERRED_GOAL_KIND_: 'labels.goalKind',
  VORLANE_PROFILE_RELATION_TYPE_: 'labels.relationType',
};

const camelCased = (key: string): string =>
  key.replaceAll(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());

export const lastSegment = (path: string): string => path.slice(path.lastIndexOf('.') + 1);

function labelOf(path: string): string {
  const name = lastSegment(path);
  return t(`proposalPreview.fields.${name}`, { defaultValue: name.replaceAll('_', ' ') });
}

/**
 * Expects the last segment of a path as the name. A time that can't be formatted is shown as it
 * came. USER_TODO_STATUS_COMPLETED loses its prefix and becomes the text
 * "labels.taskStatus.completed"; a word without a translation is shown with spaces instead of
 * underscores.
 */
function formatValue(name: string, value: JsonValue): string {
  if (typeof value === 'boolean') return t(`proposalPreview.${value ? 'yes' : 'no'}`);
  if (typeof value !== 'string') return String(value);
  if (/(At|Time)$/.test(name)) return formatZonedTimestamp(value) ?? value;
  const [prefix, texts] = Object.entries(enumTexts).find(([each]) => value.startsWith(each)) ?? [];
  if (!prefix) return value;
  const word = value.slice(prefix.length).toLowerCase();
  return t(`${texts}.${word}`, { defaultValue: word.replaceAll('_', ' ') });
}

const row = (path: string, value: string): ArgumentRow => ({ path, label: labelOf(path), value });
const cleared = (path: string): ArgumentRow => ({
  ...row(path, t('proposalPreview.empty')),
  cleared: true,
});

const isEmpty = (value: JsonValue): boolean =>
  value === null || value === '' || (Array.isArray(value) && value.length === 0);

function rowsOfValue(path: string, value: JsonValue, tool: string): ArgumentRow[] {
  // An update with an empty value clears the field.
  if (isEmpty(value)) return tool.includes('update_') ? [cleared(path)] : [];
  const name = lastSegment(path);
  if (!Array.isArray(value))
    return isRecord(value)
      ? rowsOfObject(value as JsonObject, tool, `${path}.`)
      : [row(path, formatValue(name, value))];
  // A list of plain values becomes one row joined with dots. A list of objects gets a row for each
  // field, with the index in the path, as in "reminders.1.remindAt".
  if (value.every((element) => typeof element !== 'object'))
    return [row(path, value.map((element) => formatValue(name, element)).join(' · '))];
  return value.flatMap((element, index) =>
    isRecord(element) ? rowsOfObject(element as JsonObject, tool, `${path}.${index}.`) : [],
  );
}

const rowsOfObject = (values: JsonObject, tool: string, prefix = ''): ArgumentRow[] =>
  Object.entries(values).flatMap(([key, value]) => {
    const path = prefix + camelCased(key);
    return isHidden(camelCased(key)) || value === undefined ? [] : rowsOfValue(path, value, tool);
  });

/** Returns the paths of fields that an update would clear although its arguments don't contain them. */
function unnamedClearings(values: JsonObject, tool: string): string[] {
  const mask = values.updateMask ?? values.update_mask;
  const masked =
    typeof mask === 'string' ? mask.split(',').map((path) => camelCased(path.trim())) : [];
  const given = new Set(Object.keys(values).map(camelCased));
  // For the mask "title, progress_unit,goal_id" and a given title, only progressUnit is left,
  // because goalId is hidden. Only top-level keys are compared here; proposalArgumentRows drops
  // nested paths that already have a row.
  const paths = masked.filter((path) => path && !isHidden(lastSegment(path)) && !given.has(path));
  const name = toolName(tool);
  if (name === 'update_user_todo' && isRecord(values.content)) paths.push('content.dueAt');
  if (name === 'update_profile_goal' && !mask) paths.push('dueAt');
  return paths;
}

const ranks = [
  ['title', 'personName', 'summary'],
  ['content', 'markdown', 'description', 'notes'],
];

function rankOf({ path }: ArgumentRow): number {
  const rank = ranks.findIndex((names) => names.includes(lastSegment(path)));
  return rank < 0 ? ranks.length : rank;
}

/** Returns all fields that the tool would set or clear, the most important ones first. */
export function proposalArgumentRows(values: JsonObject, tool: string): ArgumentRow[] {
  // The sender's identity is left out for this tool because describeProposal returns it as a
  // separate text.
  const { identity: _, ...withoutIdentity } = values;
  const shownValues = toolName(tool) === 'feishu_send_message' ? withoutIdentity : values;
  const rows = rowsOfObject(shownValues, tool);
  // The added dots make whole segments match: a row "content.title" covers the path "content", but
  // not "cont".
  const isListed = (path: string) => rows.some((each) => `${each.path}.`.startsWith(`${path}.`));
  for (const path of unnamedClearings(values, tool)) if (!isListed(path)) rows.push(cleared(path));
  // The sort is stable, so rows of equal rank keep the order of the arguments.
  return rows.toSorted((one, other) => rankOf(one) - rankOf(other));
}
