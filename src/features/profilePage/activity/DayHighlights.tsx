import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import {
  FlagIcon,
  type IconComponent,
  LightbulbIcon,
  ListChecksIcon,
  TrophyIcon,
} from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ActivityDay } from './records.ts';

interface HighlightProps {
  icon: IconComponent;
  label: string;
  children: ReactNode;
}

/**
 * The common layout of an entry. The icon is hidden from screen readers because the label already
 * says what kind of entry it is.
 */
const Highlight = ({ icon: Icon, label, children }: HighlightProps) => (
  <li className="flex gap-3">
    <Icon size={16} className="mt-0.5 shrink-0 text-accent" aria-hidden />
    <div className="min-w-0 wrap-anywhere">
      <p className="text-xs text-muted">{label}</p>
      {children}
    </div>
  </li>
);

/** Lists the user's goals, completed todos and thoughts of a day. */
export function DayHighlights({ activity }: { activity: ActivityDay }) {
  const { t } = useTranslation();
  const { goal_events, completed_todos, thoughts } = activity;
  // A goal that was created and completed on the same day appears twice, once in either group. The
  // groups are rendered as separate arrays, so the same goal_id may be a key in both.
  const reached = goal_events.filter(({ type }) => type === 'completed');
  const begun = goal_events.filter(({ type }) => type === 'created');
  // Leaves out the heading too, so that the sheet goes straight from the figures to the records.
  if (goal_events.length + completed_todos.length + thoughts.length === 0) return null;
  return (
    <PageSection title={t('record.activity.dayHighlights')}>
      <ul className="grid gap-3">
        {reached.map(({ goal_id, title }) => (
          <Highlight
            key={goal_id}
            icon={TrophyIcon}
            label={t('record.activity.highlightGoalCompleted')}
          >
            <p>{title}</p>
          </Highlight>
        ))}
        {begun.map(({ goal_id, title }) => (
          <Highlight
            key={goal_id}
            icon={FlagIcon}
            label={t('record.activity.highlightGoalCreated')}
          >
            <p>{title}</p>
          </Highlight>
        ))}
        {completed_todos.length > 0 && (
          <Highlight icon={ListChecksIcon} label={t('record.activity.highlightTodo')}>
            <p className="font-medium">
              {t('record.activity.todoCompleted', { count: completed_todos.length })}
            </p>
            <ul>
              {completed_todos.map(({ todo_id, title }) => (
                <li key={todo_id}>{title}</li>
              ))}
            </ul>
          </Highlight>
        )}
        {thoughts.map(({ thought_id, content }) => (
          <Highlight
            key={thought_id}
            icon={LightbulbIcon}
            label={t('record.activity.highlightThought')}
          >
            <blockquote>{content}</blockquote>
          </Highlight>
        ))}
      </ul>
    </PageSection>
  );
}
