import { normalizeName } from '#base/normalizeName.ts';
import type { SkillInput } from '../records.ts';

export const skillLimits = { name: 64, title: 80, description: 500, instructions: 16_000 };

/** Returns the form for an existing skill or for a new one. */
export const skillForm = (skill?: SkillInput): SkillInput => ({
  name: skill?.name ?? '',
  title: skill?.title ?? '',
  description: skill?.description ?? '',
  instructions: skill?.instructions ?? '',
});

/** Returns the skill to save, or the name of the first invalid field. */
export function readSkillForm(form: SkillInput): SkillInput | keyof SkillInput {
  const { name, title, description, instructions } = form;
  const input: SkillInput = {
    // Convert the name to lower case only when saving. During typing, the caret would jump to the end.
    name: name.trim().toLowerCase(),
    title: normalizeName(title),
    description: description.trim(),
    instructions: instructions.trim(),
  };
  if (!/^[a-z0-9][a-z0-9-]{0,63}$/.test(input.name)) return 'name';
  const fields = ['title', 'description', 'instructions'] as const;
  const wrong = fields.find((field) => !input[field] || input[field].length > skillLimits[field]);
  return wrong ?? input;
}
