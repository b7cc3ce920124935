import dayjs from "dayjs";
import advancedFormat from "dayjs/plugin/advancedFormat";
import customParseFormat from "dayjs/plugin/customParseFormat";

dayjs.extend(advancedFormat); // "Do": 1st, 2nd
dayjs.extend(customParseFormat);

export { dayjs };
