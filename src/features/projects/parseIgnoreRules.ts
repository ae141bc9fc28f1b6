import { projectLimits } from './projectLimits.ts';

/** The rules of a text with one on each line, or nothing when they are too many or too long. */
export function parseIgnoreRules(text: string): string[] | undefined {
  const lines = text.split(/\r?\n/).map((line) => line.trim());
  const rules = [...new Set(lines.filter(Boolean))];
  const isWithinLimits =
    rules.length <= projectLimits.ignoreRules &&
    rules.every((rule) => rule.length <= projectLimits.ignoreRuleLength);
  return isWithinLimits ? rules : undefined;
}
