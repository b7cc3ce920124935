import { type ComponentType, lazy, useState } from "react";

let Loaded: ComponentType | undefined;

/** Browsers load it beside the rest, so that a new tablet's first page is there sooner. */
export const loadRegister = () =>
  import("@/register/RegisterLayout").then(({ RegisterLayout }) => {
    Loaded = RegisterLayout;
    return { default: RegisterLayout };
  });

const Later = lazy(loadRegister);

/** Selling. Already loaded, it is drawn in one go: any wait, however short, costs a slow tablet up to a second. */
export function Register() {
  const [Layout] = useState(() => Loaded ?? Later);
  return <Layout />;
}
