import type { GoalPreset, ProfileOnboarding } from '#features/profile/persona/personaOnboarding.ts';

export interface GoalChoice {
  /** In the order in which the user has chosen them. */
  presets: readonly GoalPreset[];
  custom: string;
  isCustomOn: boolean;
}

export const noGoals: GoalChoice = { presets: [], custom: '', isCustomOn: false };

/** Returns the goal that the user has written, or an empty text if this goal is switched off. */
export const customGoal = ({ custom, isCustomOn }: GoalChoice): string =>
  isCustomOn ? custom.trim() : '';

export const chosenCount = (choice: GoalChoice): number =>
  choice.presets.length + (customGoal(choice) ? 1 : 0);

export const togglePreset = (choice: GoalChoice, preset: GoalPreset): GoalChoice => ({
  ...choice,
  presets: choice.presets.includes(preset)
    ? choice.presets.filter((each) => each !== preset)
    : [...choice.presets, preset],
});

export type GoalLabels = Partial<Record<GoalPreset, string>>;

export const goalLabelsOf = ({ goal_options }: ProfileOnboarding): GoalLabels =>
  Object.fromEntries(goal_options.map(({ preset, label }) => [preset, label]));
