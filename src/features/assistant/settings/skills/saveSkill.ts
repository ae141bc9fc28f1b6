import { isSameValue } from '#ui/saving/formChanges.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { expectUnchanged } from '../changedElsewhere.ts';
import type { Skill, SkillInput } from '../records.ts';
import { skillForm } from './skillForm.ts';

/**
 * Saves a skill that the user has edited, or a new one if `shown` is undefined. `shown` is the version that the user
 * has seen. Throws `ChangedElsewhere` if the service has a newer one.
 * @param failedInputs the inputs of earlier attempts. The service may have saved one although its response was lost.
 */
export async function saveSkill(
  input: SkillInput,
  shown: Skill | undefined,
  failedInputs: SkillInput[],
): Promise<void> {
  const { loadSkills, putSkill } = useAssistantStore.getState();
  const skills = shown || failedInputs.length > 0 ? await loadSkills(true) : [];
  const wasSentBefore = (skill: Skill) =>
    failedInputs.some((each) => isSameValue(skillForm(each), skillForm(skill)));

  const latest = skills.find(({ skill_id }) => skill_id === shown?.skill_id);
  if (shown && latest && !wasSentBefore(latest))
    expectUnchanged(skillForm(shown), skillForm(latest));

  const stored = latest ?? skills.find(wasSentBefore);
  putSkill(
    stored
      ? await assistantApi.updateSkill(stored.skill_id, input)
      : await assistantApi.createSkill(input),
  );
}
