import { createContext } from 'react';

/** Called for each submission of a form inside this context. The promise resolves to whether the input was saved. */
export const FollowSubmission = createContext<
  (submission: Promise<boolean>, form?: HTMLFormElement) => void
>(() => {});
