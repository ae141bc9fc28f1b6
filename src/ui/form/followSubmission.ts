import { createContext } from 'react';

/** Hears when a form is sent, and whether it is saved then. */
export const FollowSubmission = createContext<(submission: unknown) => void>(() => {});
