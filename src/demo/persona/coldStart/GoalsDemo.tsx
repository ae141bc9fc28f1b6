/*
 * Renders the goals step from a choice that the parent owns: each click or keystroke reports a
 * complete new choice. The number of goals and the preview sentence are derived from that choice
 * on each render, so they cannot get out of step with it. Preset goals are kept as ids, and the
 * visitor's own goal as text with a separate switch.
 */
import { ColdStartStepPage } from '#features/profilePage/coldStart/ColdStartStepPage.tsx';
import { presetIcons } from '#features/profilePage/coldStart/presetIcons.ts';
import { Button } from '#ui/base/Button.tsx';
import { ChoiceChip } from '#ui/form/ChoiceChip.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import {
  ArrowRightIcon,
  FlagIcon,
  type IconComponent,
  PenLineIcon,
  PlusIcon,
  TargetIcon,
} from '#ui/icons/icons.ts';
import { offeredGoals, startSentence } from './goals.ts';
import { disclaimer } from './TendencyDemo.tsx';

/**
 * Limits the text as typed. Trimming happens later, so spaces at the ends count too.
 */
const longestGoal = 16;
/**
 * The goal id `direction` takes the icon that the presets list under `exploration`. Ids without an
 * entry get the target icon from `iconOf`.
 */
const icons: Partial<Record<string, IconComponent>> = {
  ...presetIcons,
  direction: presetIcons.exploration,
};
const iconOf = (id: string) => icons[id] ?? TargetIcon;

export interface GoalsChoice {
  /**
   * In the order of selection. The chips, the preview list and the start sentence do not depend on
   * this order.
   */
  ids: readonly string[];
  /**
   * The raw text, including spaces at the ends. It is kept while the own goal is switched off, so
   * switching it on again restores it.
   */
  custom: string;
  /** Whether the visitor's own goal is selected. */
  isCustomOn: boolean;
}

/** Returns the visitor's own goal, or an empty string if that goal is not selected. */
export const customGoalOf = ({ custom, isCustomOn }: GoalsChoice): string =>
  isCustomOn ? custom.trim() : '';

interface GoalsDemoProps {
  choice: GoalsChoice;
  onChange: (choice: GoalsChoice) => void;
  /** Whether the visitor has completed the first step. */
  ready: boolean;
  onBack: () => void;
  /**
   * Reached only when the first step is completed and at least one goal counts.
   */
  onFinish: () => void;
}

/** Shows the second step, in which the visitor chooses goals. */
export function GoalsDemo({ choice, onChange, ready, onBack, onFinish }: GoalsDemoProps) {
  const { ids, custom, isCustomOn } = choice;
  // Empty if the own goal is off, but also if it is on and contains only spaces. In the second
  // case its chip is pressed yet not checked, and it does not count as a goal.
  const own = customGoalOf(choice);
  // Two ids with the own goal 唱歌 give 3; two ids with a blank own goal give 2. At 0 the finish
  // button is disabled and the preview is marked as empty.
  const count = ids.length + (own ? 1 : 0);
  // For `habit` and `emotion` without an own goal, the groups are action and wellbeing, which
  // gives their pair sentence. An own goal leads to the general sentence whatever the ids are. The
  // text is also the key of its span, so a new sentence mounts a new element.
  const start = startSentence(ids, own);
  // Returns a new array and leaves the choice untouched. Toggling `work` in work, habit gives
  // habit; toggling it again gives habit, work.
  const toggle = (id: string) =>
    ids.includes(id) ? ids.filter((each) => each !== id) : [...ids, id];

  return (
    <ColdStartStepPage
      index={2}
      eyebrow="第 2 步 · 你的目标"
      title="接下来一段时间，你想往哪走？"
      meta={count > 0 ? `已选 ${count}` : '可以多选'}
      stepOf="第 2 步，共 2 步"
      back="返回"
      legal={disclaimer}
      onBack={onBack}
      action={
        <Button size="lg" disabled={!ready || count === 0} onClick={onFinish}>
          生成我的画像
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      <fieldset className="vl-choices" aria-label="目标">
        {offeredGoals.map(({ id, label }) => (
          <ChoiceChip
            key={id}
            icon={iconOf(id)}
            label={label}
            pressed={ids.includes(id)}
            onClick={() => onChange({ ...choice, ids: toggle(id) })}
          />
        ))}
        <ChoiceChip
          icon={PlusIcon}
          label={own || '自定义'}
          pressed={isCustomOn}
          checked={own !== ''}
          onClick={() => onChange({ ...choice, isCustomOn: !isCustomOn })}
        />
      </fieldset>
      {isCustomOn && (
        <TextField
          autoFocus
          maxLength={longestGoal}
          aria-label="自定义目标"
          placeholder="写一个你自己的目标"
          value={custom}
          onChange={(event) => onChange({ ...choice, custom: event.target.value })}
        />
      )}
      <div className="vl-cold-preview" data-empty={count === 0 || undefined}>
        <p>
          <FlagIcon size={16} />
          画像起点
          <span className="ml-auto text-xs font-normal text-muted">随选择实时更新</span>
        </p>
        <p aria-live="polite">
          <span key={start} className="vl-persona-arriving">
            {start}
          </span>
        </p>
        {count > 0 && (
          <ul aria-label="已选目标">
            {offeredGoals
              .filter(({ id }) => ids.includes(id))
              .map(({ id, label }) => {
                // The capital letter matters: JSX would treat a lower-case `icon` as an HTML
                // element.
                const Icon = iconOf(id);
                return (
                  <li key={id}>
                    <Icon size={14} />
                    {label}
                  </li>
                );
              })}
            {own && (
              <li>
                <PenLineIcon size={14} />
                {own}
              </li>
            )}
          </ul>
        )}
      </div>
    </ColdStartStepPage>
  );
}
