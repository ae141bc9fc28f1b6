// A module whose concern is not built yet imports this one: `npm run unbuilt` lists what is left.
export {};
