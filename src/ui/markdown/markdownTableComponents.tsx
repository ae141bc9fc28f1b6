import type { Components } from 'react-markdown';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import './markdown.css';

/** Lets a table scroll sideways if it is wider than the text around it. */
export const markdownTableComponents = {
  table: ({ node: _node, className = '', ...attributes }) => (
    <div ref={focusWhileScrolling} className={`vl-md-table ${className}`.trim()}>
      <table {...attributes} />
    </div>
  ),
} satisfies Components;
