import { LongText } from '#ui/longText/LongText.tsx';

/** Shows the text of one segment in the document layout. */
export const DocumentText = ({ text }: { text: string }) => (
  <LongText text={text} atOnce={20_000} />
);
