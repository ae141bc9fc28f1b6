/** Limits for projects. `name`, `description` and `ignoreRuleLength` are numbers of characters. */
export const projectLimits = {
  name: 80,
  description: 2000,
  /** The number of rules in a project. */
  ignoreRules: 200,
  ignoreRuleLength: 256,
  /** The number of moments that can be added to a project in one request. */
  linkBatch: 50,
} as const;
