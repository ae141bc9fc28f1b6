/** The user's new answers, and the version of the questionnaire that was answered. */
export interface PersonalitySubmission {
  /** One answer for each of the five questions. */
  values: readonly number[];
  expected_revision: string;
  expected_questionnaire_version: string;
  idempotency_key: string;
}

const largestRevision = 2n ** 63n - 1n;

const isAnswer = (value: number) => Number.isInteger(value) && value >= 1 && value <= 7;
const isRevision = (text: string) => /^[1-9]\d*$/.test(text) && BigInt(text) <= largestRevision;
const isName = (text: string) => text.length >= 1 && text.length <= 128;

/** Throws if the service would reject the answers. */
export function requireSubmission(submission: PersonalitySubmission): void {
  const isComplete =
    submission.values.length === 5 &&
    submission.values.every(isAnswer) &&
    isRevision(submission.expected_revision) &&
    isName(submission.expected_questionnaire_version) &&
    isName(submission.idempotency_key);
  if (!isComplete) throw new Error('Invalid personality assessment input');
}
