import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { ContentGroup } from '../model/records.ts';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';

/** What led to a problem: confirmed causes, and what is still a guess. */
export const FishboneContentGroup: FunctionComponent<{ group: ContentGroup }> = ({ group }) => (
  <section>
    <h4 className="font-medium">{group.title}</h4>
    <ul className="list-disc pl-5">
      {group.items.map(({ text }, index) => (
        <li key={index}>
          <InlineSummaryText text={text} />
        </li>
      ))}
    </ul>
  </section>
);
