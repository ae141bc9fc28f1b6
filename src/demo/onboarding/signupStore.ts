import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What a visitor has told in the demonstration of the onboarding. */
export interface DemoSignup {
  nickname: string;
  job: string | null;
  /** Names of topics, in the order in which they were chosen. */
  focus: string[];
  hobbies: string[];
}

/** Stands in for whoever has told nothing. */
export const sampleSignup: DemoSignup = {
  nickname: '林悦',
  job: '产品经理',
  focus: ['职场与效率', '科技与前沿', '学习与研究'],
  hobbies: ['阅读', '播客', '旅行'],
};

interface DemoSignupState {
  signup: DemoSignup | null;
  openColdOnArrival: boolean;
}

const nothingTold = (): DemoSignupState => ({ signup: null, openColdOnArrival: false });

/** Carries the answers from one demonstration to the next, and forgets them with the page. */
export const useDemoSignupStore = createSessionStore(nothingTold, (set, get) => ({
  save: (signup: DemoSignup): void =>
    set({ signup: { ...signup, focus: [...signup.focus], hobbies: [...signup.hobbies] } }),

  /** The page of the personas shall begin with its questions. */
  requestColdStart: (): void => set({ openColdOnArrival: true }),

  /** Tells once whether it shall. */
  consumeArrival(): boolean {
    const { openColdOnArrival } = get();
    if (openColdOnArrival) set({ openColdOnArrival: false });
    return openColdOnArrival;
  },
}));
