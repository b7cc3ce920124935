/** For credentials. A browser has no safer place than the storage of the app's own page. */
export { storage as secureStorage } from "@/platform/storage";
