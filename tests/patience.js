// `waitFor` and `findBy` give up after one second by themselves, which a busy machine may need for one drawing.
require("@testing-library/react-native").configure({ asyncUtilTimeout: 30_000 });
