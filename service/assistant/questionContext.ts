/** Who asks, and where. */
export interface QuestionContext {
  uid: number;
  projectId: string;
  timeZone: string;
  /** What the question is about. */
  momentIds?: bigint[];
}
