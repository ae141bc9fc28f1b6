import { Children, type ReactNode } from 'react';

/** Sets each of its children off from the one above. */
export const DividedList = ({ children }: { children: ReactNode }) => (
  <ul className="divide-y divide-line">
    {Children.map(children, (item) => (
      <li className="py-3 first:pt-0 last:pb-0">{item}</li>
    ))}
  </ul>
);
