/** In characters, but for `ignoreRules` and `linkBatch`. */
export const projectLimits = {
  name: 80,
  description: 2000,
  /** Rules in a project. */
  ignoreRules: 200,
  ignoreRuleLength: 256,
  /** Moments that are linked at once. */
  linkBatch: 50,
} as const;
