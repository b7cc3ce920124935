// What can't be right in a build's settings is named when the app is built: otherwise a cashier meets it.

/** The addresses that the app of a mode can't do without. */
const NEEDED = {
  PRODUCTION: ["EXPO_PUBLIC_PRODUCTION_API", "EXPO_PUBLIC_PRODUCTION_LIVE"],
  STAGING: ["EXPO_PUBLIC_TEST_API"],
  REGRESSION: ["EXPO_PUBLIC_TEST_API"],
  BETA: ["EXPO_PUBLIC_BETA_API", "EXPO_PUBLIC_PRODUCTION_TICKETS"], // an iPad's tickets go to those of production
  QE: ["EXPO_PUBLIC_QE_API", "EXPO_PUBLIC_PRODUCTION_TICKETS"],
  LOCAL: [],
};

const isAddress = (name) =>
  /^EXPO_PUBLIC_(.+_(API|LIVE|TICKETS|SERVER)|PICTURES|PAYMENT_SITE)$|^POS_UPDATES_URL$/.test(name);

/** Names the back office that these settings lead to. Throws what is wrong with them. */
exports.readBackOffice = (settings) => {
  const mode = settings.EXPO_PUBLIC_MODE || "LOCAL";
  const needed = NEEDED[mode];
  if (!needed) throw new Error(`EXPO_PUBLIC_MODE is '${mode}'. It can be ${Object.keys(NEEDED).join(", ")}.`);
  const wrong = [...new Set([...needed, ...Object.keys(settings).filter(isAddress)])]
    .filter((name) => !/^https?:\/\/[^/\s]+/.test(settings[name] ?? ""))
    .map((name) => `${name} is ${settings[name] ? `'${settings[name]}'` : "missing"}.`);
  if (wrong.length > 0)
    throw new Error([...wrong, "Each takes an address such as https://office.example.com."].join("\n"));
  return `${settings[needed[0] ?? "EXPO_PUBLIC_LOCAL_SERVER"] ?? "the demo"} (${mode})`;
};
