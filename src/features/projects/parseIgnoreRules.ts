import { projectLimits } from './projectLimits.ts';

/**
 * Returns the ignore rules in a text with one rule per line. Undefined if there are too many rules, or if a rule is too
 * long.
 */
export function parseIgnoreRules(text: string): string[] | undefined {
  const lines = text.split(/\r?\n/).map((line) => line.trim());
  const rules = [...new Set(lines.filter(Boolean))];
  const isWithinLimits =
    rules.length <= projectLimits.ignoreRules &&
    rules.every((rule) => rule.length <= projectLimits.ignoreRuleLength);
  return isWithinLimits ? rules : undefined;
}
