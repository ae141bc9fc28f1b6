/*
 * Writes tasks, the meeting overview, risks and conflicts as lines of Markdown. Names, due dates
 * and emphasis go through helpers that the caller passes in, so this code doesn't fix their
 * format. Optional values pass through `paragraph` or `joinParts`, and most labels without a
 * translation can be left empty by `label`.
 */
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { t } from '#i18n/texts.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { statement } from '#ui/markdown/statement.ts';
import type { SectionWriters } from './sectionWriter.ts';
import { continued, instant, joinParts, table } from './wording.ts';

/** Returns an empty text for a value without a label, such as "unknown". */
const label = (key: string): string => t(`labels.${key}`, { defaultValue: '' });

/**
 * The empty first line separates the paragraph from the text before it. Without a text there is no
 * empty line either, so callers can write `condition && text` and spread the result.
 */
const paragraph = (text?: string | false): string[] => (text ? ['', statement(text)] : []);

/** The address comes from an external service and could be unsafe, so only HTTP addresses become links. */
function externalLink({ provider, uri }: { provider: string; uri: string }): string {
  // An empty provider name would leave a link without visible text, so a general name replaces it.
  const name = provider || t('summary.externalTask');
  return isHttpUrl(uri) ? `[${name}](${uri})` : name;
}

/** Writes the sections about a meeting and its tasks. */
export const meetingWriters: SectionWriters<
  'todo' | 'meeting_overview' | 'risks_issues' | 'conflicts'
> = {
  todo: ({ tasks }, { marked, assignee, due }) =>
    tasks.flatMap((task) => {
      const { title, content, status, external_task: external } = task;
      const state = joinParts(
        marked(t(`labels.taskStatus.${status}`)),
        assignee(task.assignee),
        marked(due(task.due_at)),
      );
      // Only "completed" ticks the box. A task without a title shows its content in the first
      // line, and the content isn't repeated below. The details are indented by two spaces to nest
      // under the task.
      return [
        `- [${status === 'completed' ? 'x' : ' '}] ${title || content}`,
        ...(title && content && content !== title ? [`  - ${continued(content, 4)}`] : []),
        ...(state ? [`  - ${state}`] : []),
        ...(external ? [`  - ${externalLink(external)}`] : []),
      ];
    }),

  // The comparison with undefined keeps a duration of 0, which a plain truth check would drop.
  // Minutes are rounded, so 90,000 ms becomes 2. The heading for participants appears only if
  // there are some.
  meeting_overview: ({ objective, started_at, duration_ms, participants }, { person }) => [
    ...paragraph(objective),
    ...paragraph(started_at && t('summary.startsAt', { time: instant(started_at) })),
    ...paragraph(
      duration_ms !== undefined &&
        t('datetime.durationMinutes', { n: Math.round(duration_ms / 60_000) }),
    ),
    ...paragraph(participants.length > 0 && `### ${t('summary.participants')}`),
    '',
    ...participants.map(
      ({ name, role, attendance }) =>
        `- ${joinParts(person(name), label(`role.${role}`), label(`attendance.${attendance}`))}`,
    ),
  ],

  // Each item becomes one group of lines for `callouts`. The type is translated directly, while
  // severity and status use `label`, so a value without a translation gives an empty text there.
  risks_issues: ({ items }, { callouts, marked, assignee, due }) =>
    callouts(
      'WARNING',
      items.map((item) => [
        `**${item.title}**`,
        '',
        statement(item.description),
        '',
        joinParts(
          t(`labels.riskType.${item.type}`),
          marked(label(`riskSeverity.${item.severity}`)),
          label(`riskStatus.${item.status}`),
          assignee(item.owner),
          due(item.due_at),
        ),
        ...paragraph(item.impact && t('summary.impact', { text: item.impact })),
        ...paragraph(item.mitigation && t('summary.mitigation', { text: item.mitigation })),
      ]),
    ),

  conflicts: ({ conflicts }, { marked }) =>
    conflicts.flatMap(({ title, description, type, status, positions, resolution }) => {
      // Used twice: beside the title, and as the heading of the column with the positions.
      const kind = t(`labels.conflictKind.${type}`);
      // A row holds a speaker and a position. The reason shares the cell of the position, after a
      // line break, so that the table keeps two columns.
      const statedPositions = positions.map(({ speaker, position, rationale }) => [
        speakerLabel(speaker),
        rationale ? `${position}\n${t('summary.reason', { reason: rationale })}` : position,
      ]);
      // Without positions the table is left out, because it would consist of a heading row alone.
      return [
        `##### ${title}  ${kind} · **${marked(t(`labels.conflictState.${status}`))}**`,
        ...paragraph(description),
        '',
        ...(statedPositions.length > 0
          ? table([t('summary.optionLabel'), kind], statedPositions)
          : []),
        ...paragraph(resolution && t('summary.resolutionText', { text: resolution })),
        '',
      ];
    }),
};
