import * as modules from "./actionModules";

type Modules = typeof modules;
/** The modules' constants stay out. */
type Actions = {
  [Name in keyof Modules as Modules[Name] extends (...args: never) => unknown ? Name : never]: Modules[Name];
};

/** Every action by its name, as connected classes receive them. */
export const getActions = (): Actions => modules;
