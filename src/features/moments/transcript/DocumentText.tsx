import { LongText } from '#ui/longText/LongText.tsx';

/** What somebody said in one go, in a transcript that reads as a document. */
export const DocumentText = ({ text }: { text: string }) => (
  <LongText text={text} atOnce={20_000} />
);
