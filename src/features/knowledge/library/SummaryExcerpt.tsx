import Markdown from 'react-markdown';
import { cutText } from '#base/cutText.ts';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';

const elements = ['p', 'strong', 'em', 'code', 'br'];

/** More than the two lines hold that are shown. */
const mostRead = 1000;

/** The beginning of a summary, in plain words. */
export const SummaryExcerpt = ({ markdown }: { markdown: string }) => (
  <div className="line-clamp-2 text-muted wrap-anywhere">
    <Markdown remarkPlugins={markdownPlugins} allowedElements={elements} unwrapDisallowed skipHtml>
      {cutText(markdown, mostRead)}
    </Markdown>
  </div>
);
